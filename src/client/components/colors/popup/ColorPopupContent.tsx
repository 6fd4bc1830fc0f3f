import type { List } from 'immutable';
import { type CSSProperties, useEffect, useState } from 'react';
import { currentBoardDeepChildrenSelector } from '#client/element/selectors/currentBoardDeepChildrenSelector.ts';
import { loadOnceServed } from '#client/routing/loadOnceServed.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import {
  COLORS_ARRAY,
  getFirstSelectedSecondaryColor,
  getSelectedElementType,
} from '#client/workspace/toolbar/components/selectionTools/colorTools/colorToolUtils.ts';
import { getDualColorList } from '#client/workspace/toolbar/components/selectionTools/colorTools/dualColors/dualColorListUtils.ts';
import {
  getPopupSuggestedColors,
  getSuggestedColors,
} from '#client/workspace/toolbar/components/selectionTools/colorTools/suggestedColorsSelector.ts';
import type { ColorPreset } from '#common/colors/colorConstants.ts';
import { getColorToPersist } from '#common/colors/elementColorFormatUtil.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { Button } from '../../buttons/Button.tsx';
import { ColorButton, type GetColorName, type SetColor } from './ColorButton.tsx';
import { ColorPopupModeSwitcher } from './ColorPopupModeSwitcher.tsx';
import { COLOR_POPUP_MODE, COLORS_PER_ROW, type ColorPopupMode } from './colorPopupConstants.ts';
import './ColorPopupContent.scss';

type ColorPopupContentProps = {
  setColor: SetColor;
  openCustomColorPicker: () => void;
  closePopup?: () => void;
  defaultColors?: readonly ColorPreset[];
  selectedElements?: List<ImQVElement>;
  /** The colour as it is stored, or a preset's CSS value. */
  selectedColor?: string | null;
  colorPopupMode?: ColorPopupMode;
  /** Given where there is both a background and a strip to colour. */
  setColorPopupMode?: (mode: ColorPopupMode) => void;
  supportDualColors?: boolean;
  maxSuggestedColors?: number;
};

const readBoardColors = (state: RootState) => ({
  suggestedColors: getPopupSuggestedColors(state),
  dualColors: getDualColorList(getSuggestedColors(state), currentBoardDeepChildrenSelector(state)),
});

/** Fetches the names on demand, because they are many. */
function useColorNames() {
  const [getColorName, setGetColorName] = useState<GetColorName>();
  useEffect(() => {
    loadOnceServed(() => import('#common/colors/colorNameUtil.ts')).then((names) =>
      setGetColorName(() => names.getColorName),
    );
  }, []);
  return getColorName;
}

export function ColorPopupContent(props: ColorPopupContentProps) {
  const {
    defaultColors = COLORS_ARRAY,
    selectedElements,
    colorPopupMode,
    setColorPopupMode,
    maxSuggestedColors,
  } = props;
  const store = useAppStore();
  // The board's colours are read once for each opening, so that no button moves away under the pointer.
  const [{ suggestedColors, dualColors }] = useState(() => readBoardColors(store.getState()));

  const selectedColor = props.selectedColor || null;
  const showDualColors = props.supportDualColors && colorPopupMode !== COLOR_POPUP_MODE.COLOR_BAR;
  const selectedSecondary = showDualColors ? getFirstSelectedSecondaryColor(selectedElements) : undefined;
  const shared = {
    setColor: props.setColor,
    colorPopupMode,
    selectedType: getSelectedElementType(selectedElements),
    getColorName: useColorNames(),
  };

  function openCustomColorPicker() {
    props.openCustomColorPicker();
    props.closePopup?.();
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: what is typed next is meant for what was coloured
    <div
      className="ColorPopupContent"
      style={{ '--colors-per-row': COLORS_PER_ROW } as CSSProperties}
      onMouseDown={preventDefault}
    >
      {setColorPopupMode && <ColorPopupModeSwitcher {...{ colorPopupMode, setColorPopupMode }} />}
      <div className="colors presets">
        {defaultColors.map((preset) => (
          <ColorButton
            key={preset.name}
            {...shared}
            color={preset}
            isActive={selectedColor === getColorToPersist(preset) || selectedColor === preset.css}
          />
        ))}
      </div>
      {showDualColors && (
        <div className="colors dual-colors">
          {dualColors.slice(0, maxSuggestedColors).map(({ primary, secondary }) => (
            <ColorButton
              key={`${primary} ${secondary}`}
              {...shared}
              color={primary}
              secondaryColor={secondary}
              isActive={selectedColor === primary && selectedSecondary === secondary}
            />
          ))}
        </div>
      )}
      <div className="colors suggested-colors">
        {suggestedColors.slice(0, maxSuggestedColors).map((color) => (
          <ColorButton key={color} {...shared} color={color} isActive={selectedColor === color && !selectedSecondary} />
        ))}
      </div>
      <Button className="custom-color-picker" onClick={openCustomColorPicker}>
        <span className="color-wheel" />
        Custom color...
      </Button>
    </div>
  );
}
