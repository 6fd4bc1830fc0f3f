import type { List } from 'immutable';
import { useState } from 'react';
import {
  setTemporarySelectedElementsBackgroundColorStyles,
  setTemporarySelectedElementsColorStyles,
} from '#client/components/colors/colorPreview.ts';
import type { SetColor } from '#client/components/colors/popup/ColorButton.tsx';
import { COLOR_POPUP_MODE, type ColorPopupMode } from '#client/components/colors/popup/colorPopupConstants.ts';
import {
  updateSelectedElementsBackgroundColor,
  updateSelectedElementsColor,
  updateSelectedElementsSecondaryColor,
} from '#client/element/actions/elementColorActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isColumn, isSketch } from '#common/elements/utils/elementTypeUtils.ts';
import {
  BACKGROUND_COLORS_ARRAY,
  COLORS_ARRAY,
  COLUMN_BACKGROUND_COLORS_ARRAY,
  type ColorToolSelection,
  getColorToolSelection,
  getFirstSelectedColor,
  getFirstSelectedSecondaryColor,
  SKETCH_BACKGROUND_COLORS_ARRAY,
} from '../../colorToolUtils.ts';
import { elementAllowsDualColors } from '../../dualColors/dualColorListUtils.ts';

const { BACKGROUND, COLOR, COLOR_BAR } = COLOR_POPUP_MODE;

function getDefaultColors(mode: ColorPopupMode, elementType?: string) {
  if (mode !== BACKGROUND) return COLORS_ARRAY;
  if (isSketch(elementType)) return SKETCH_BACKGROUND_COLORS_ARRAY;
  return isColumn(elementType) ? COLUMN_BACKGROUND_COLORS_ARRAY : BACKGROUND_COLORS_ARRAY;
}

/** The mode outlasts the popup, but an opening turns to the strip if only that is coloured, and from it if not. */
function useActualColorPopupMode(isPopupOpen: boolean, selection: ColorToolSelection) {
  const [mode, setMode] = useState<ColorPopupMode>(BACKGROUND);
  const [wasOpen, setWasOpen] = useState(false);

  if (wasOpen !== isPopupOpen) {
    setWasOpen(isPopupOpen);
    if (isPopupOpen && !selection.selectedColor) setMode(BACKGROUND);
    else if (isPopupOpen && !selection.selectedBackgroundColor) setMode(COLOR);
  }

  if (mode === BACKGROUND && selection.supportBackgroundColor) return [BACKGROUND, setMode] as const;
  return [selection.supportColorBar ? COLOR_BAR : COLOR, setMode] as const;
}

function useColorUpdateHandlers(mode: ColorPopupMode, selectedElements: List<ImQVElement>, supportDualColors: boolean) {
  const dispatch = useAppDispatch();

  const setColor: SetColor = (color, secondaryColor = null) =>
    dispatch(
      mode === BACKGROUND
        ? updateSelectedElementsBackgroundColor(color, secondaryColor, selectedElements)
        : updateSelectedElementsColor({ color, secondaryColor, selectedElements }),
    );

  function setTempColor(color: string) {
    if (supportDualColors && mode !== COLOR_BAR && getFirstSelectedSecondaryColor(selectedElements))
      dispatch(updateSelectedElementsSecondaryColor({ secondaryColor: null, selectedElements }));

    if (mode === BACKGROUND) setTemporarySelectedElementsBackgroundColorStyles(color);
    else setTemporarySelectedElementsColorStyles(color);
  }

  return { setColor, setTempColor };
}

/** What a colour popup shows for the selection, and what a choice in it does. */
export function useColorToolState(selectedElements: List<ImQVElement>, isPopupOpen: boolean) {
  const selection = getColorToolSelection(selectedElements);
  const [colorPopupMode, setMode] = useActualColorPopupMode(isPopupOpen, selection);
  const supportDualColors = elementAllowsDualColors(selectedElements.first());
  const isBackground = colorPopupMode === BACKGROUND;
  const storedColor = isBackground ? selection.selectedBackgroundColorName : getFirstSelectedColor(selectedElements);

  return {
    ...useColorUpdateHandlers(colorPopupMode, selectedElements, supportDualColors),
    colorPopupMode,
    setColorPopupMode: selection.supportBackgroundColor && selection.supportColorBar ? setMode : undefined,
    supportDualColors,
    defaultColors: getDefaultColors(colorPopupMode, selection.elementType),
    selectedColor: typeof storedColor === 'string' ? storedColor : null,
    popupColorHex: isBackground ? selection.selectedBackgroundColorHex : selection.selectedColorHex,
  };
}
