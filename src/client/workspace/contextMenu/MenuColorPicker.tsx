import { useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { getColorDefaultHexValue } from '#common/colors/elementColorFormatUtil.ts';
import { isSketch } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { BACKGROUND_VARIABLE, previewBackgroundColor } from '../../canvas/BodyBackgroundColor.tsx';
import { updateCurrentBoardBackground } from '../../canvas/background/boardBackgroundActions.ts';
import { DEFAULT_BOARD_BACKGROUND_COLOR } from '../../canvas/background/boardBackgroundConstants.ts';
import {
  CustomColorInput,
  type CustomColorInputHandle,
  type CustomColorInputProps,
} from '../../components/colors/CustomColorInput.tsx';
import { setTemporarySelectedElementsBackgroundColorStyles } from '../../components/colors/colorPreview.ts';
import { ElementColorPicker } from '../../components/colors/ElementColorPicker.tsx';
import { updateSelectedElementsBackgroundColor } from '../../element/actions/elementColorActions.ts';
import { getSelectedRenderedElements } from '../../element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getColorToolSelection } from '../toolbar/components/selectionTools/colorTools/colorToolUtils.ts';
import type { ColorTarget } from './menuContext.ts';

type PickerProps = Pick<CustomColorInputProps, 'ref' | 'onBlur'>;

const readShownBackground = () =>
  getColorDefaultHexValue(getComputedStyle(document.body).getPropertyValue(BACKGROUND_VARIABLE).trim()) ??
  DEFAULT_BOARD_BACKGROUND_COLOR;

function BackgroundColorPicker(props: PickerProps) {
  const dispatch = useAppDispatch();
  const [initialColor] = useState(readShownBackground);
  const endPreview = useRef<() => void>(undefined);

  function preview(color?: string) {
    endPreview.current?.();
    endPreview.current = color ? previewBackgroundColor(color) : undefined;
  }

  return (
    <CustomColorInput
      {...props}
      initialColor={initialColor}
      setTempColor={preview}
      onPreviewEnd={() => preview()}
      setColor={(color) => dispatch(updateCurrentBoardBackground({ color }))}
    />
  );
}

/** Colours what the presets in the menu colour: of a sketch, the paper. */
function SelectionColorPicker(props: PickerProps) {
  const dispatch = useAppDispatch();
  const selection = useAppSelector(getSelectedRenderedElements);
  if (!selection.every(isSketch)) return <ElementColorPicker {...props} elements={selection} />;

  return (
    <CustomColorInput
      {...props}
      initialColor={getColorToolSelection(selection).selectedBackgroundColorHex}
      setTempColor={setTemporarySelectedElementsBackgroundColorStyles}
      setColor={(color) => dispatch(updateSelectedElementsBackgroundColor(color))}
    />
  );
}

const PICKERS = { background: BackgroundColorPicker, selection: SelectionColorPicker };

type MenuColorPickerProps = { target: ColorTarget; position: Point; onClose: () => void };

/** Takes the place of the menu that asked for it. */
export function MenuColorPicker({ target, position, onClose }: MenuColorPickerProps) {
  const inputRef = useRef<CustomColorInputHandle>(null);
  useEffect(() => inputRef.current?.open(), []);
  const Picker = PICKERS[target];

  return createPortal(
    <div className="MenuColorPicker" style={{ left: position.x, top: position.y }}>
      <Picker ref={inputRef} onBlur={onClose} />
    </div>,
    document.body,
  );
}
