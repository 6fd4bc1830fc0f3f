import { List } from 'immutable';
import { useEffect, useRef } from 'react';
import {
  COLOR_SWATCH_COLOR_PICKER_EDITOR_KEY,
  COLOR_SWATCH_EDITOR_KEY,
  COLOR_SWATCH_MIN_HEIGHT_GRID,
  COLOR_SWATCH_MIN_WIDTH_GRID,
} from '#common/colorSwatches/colorSwatchesConstants.ts';
import { isColorText } from '#common/colors/colorConversionUtil.ts';
import { parseTypedColor } from '#common/colors/colorParser.ts';
import type { CustomColorInputHandle } from '../../components/colors/CustomColorInput.tsx';
import { ElementColorPicker } from '../../components/colors/ElementColorPicker.tsx';
import { ElementSimpleContentEditable } from '../../components/editableTitle/ElementSimpleContentEditable.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { updateSelectedElementsColor } from '../actions/elementColorActions.ts';
import { getMainEditorId, getSpecificEditorId } from '../editing/elementEditorUtils.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from '../resizing/ElementResizeHandle.tsx';
import { useMediaResizing } from '../resizing/useMediaResizing.ts';
import { ColorSwatch } from './ColorSwatch.tsx';
import { DEFAULT_SWATCH_SIZE, getSwatchAspectRatio } from './colorSwatchSize.ts';

const MIN_SIZE = { width: COLOR_SWATCH_MIN_WIDTH_GRID, height: COLOR_SWATCH_MIN_HEIGHT_GRID };
const MAX_VALUE_LENGTH = 40;

function ColorSwatchContentEditable({ value, ...props }: ElementContainerProps & { value: string }) {
  const { element, isEditable } = props;
  const dispatch = useAppDispatch();
  const isEditing = props.isEditing && props.currentEditorKey === COLOR_SWATCH_EDITOR_KEY;

  /** A value in one of the notations brings that notation along. A text that is no colour changes nothing. */
  function handleUpdate(text: string) {
    const isNotation = isColorText(text);
    const color = isNotation ? text : parseTypedColor(text)?.toHex();
    if (!color || text === value) return;
    dispatch(updateSelectedElementsColor({ color, useExistingColorSpace: !isNotation, selectedElements: [element] }));
  }

  // A press that reached the element would end the edit.
  const handlers = isEditing && { onMouseDown: markEventAsHandled };

  return (
    <div className="ColorSwatchContentEditable" {...handlers}>
      <ElementSimpleContentEditable
        {...{ isEditable, isEditing }}
        label="Color value"
        isSelected={props.isSingleSelected}
        maxLength={MAX_VALUE_LENGTH}
        selectFirst
        selectAllOnEdit
        cleanContent={(text) => text.trim()}
        onStartEditing={() =>
          props.startEditing({ editorId: getMainEditorId({ element }), editorKey: COLOR_SWATCH_EDITOR_KEY })
        }
        onStopEditing={props.stopEditing}
        onUpdate={handleUpdate}
      >
        {value}
      </ElementSimpleContentEditable>
    </div>
  );
}

function ColorSwatchPicker({ elementId, element, stopEditing }: ElementContainerProps) {
  const pickerRef = useRef<CustomColorInputHandle>(null);
  useEffect(() => pickerRef.current?.open(), []);

  return (
    <ElementColorPicker
      ref={pickerRef}
      anchorSelector={`[id="${getDomElementId(elementId)}"] .ColorSwatchRenderer`}
      elements={List([element])}
      onBlur={stopEditing}
    />
  );
}

export function ColorSwatchContainer(props: ElementContainerProps) {
  const aspectRatio = getSwatchAspectRatio(props.element);
  const { tempSize, tempMediaSize, setMediaSize, handleProps } = useMediaResizing(props, {
    aspectRatio,
    minSize: MIN_SIZE,
  });
  const editorKey = COLOR_SWATCH_COLOR_PICKER_EDITOR_KEY;
  const pickerId = getSpecificEditorId(props.elementId, editorKey);

  return (
    <>
      <ColorSwatch
        {...props}
        {...{ tempSize, tempMediaSize }}
        renderValue={(value) => <ColorSwatchContentEditable {...props} value={value} />}
        onSwatchDoubleClick={() => props.startEditing({ editorId: pickerId, editorKey })}
      >
        {shouldShowResizeHandle(props) && (
          <ElementResizeHandle {...handleProps} handleDoubleClick={() => setMediaSize(DEFAULT_SWATCH_SIZE)} />
        )}
      </ColorSwatch>
      {props.currentEditorId === pickerId && <ColorSwatchPicker {...props} />}
    </>
  );
}
