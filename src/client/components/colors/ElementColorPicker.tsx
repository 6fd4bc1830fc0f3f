import type { List } from 'immutable';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { updateSelectedElementsColor } from '../../element/actions/elementColorActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { getInitialColor } from '../../workspace/toolbar/components/selectionTools/colorTools/colorToolUtils.ts';
import { CustomColorInput, type CustomColorInputProps } from './CustomColorInput.tsx';
import { setTemporarySelectedElementsColorStyles } from './colorPreview.ts';

type ElementColorPickerProps = Omit<CustomColorInputProps, 'initialColor' | 'setColor' | 'setTempColor'> & {
  elements: List<ImQVElement>;
};

/** The custom colour chooser for the colour of these elements. */
export function ElementColorPicker({ elements, ...props }: ElementColorPickerProps) {
  const dispatch = useAppDispatch();

  return (
    <CustomColorInput
      className="custom-color-picker-input"
      {...props}
      initialColor={getInitialColor(elements)}
      setTempColor={setTemporarySelectedElementsColorStyles}
      setColor={(color) => dispatch(updateSelectedElementsColor({ color, selectedElements: elements }))}
    />
  );
}
