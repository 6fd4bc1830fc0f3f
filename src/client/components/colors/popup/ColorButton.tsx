import { capitalize } from 'es-toolkit';
import type { CSSProperties, MouseEvent } from 'react';
import { getColorCssValue } from '#client/element/utils/elementColorStyleUtils.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getThemeIsDarkMode } from '#client/theme/themeSelector.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getShownColorTable } from '#client/workspace/toolbar/components/selectionTools/colorTools/colorToolUtils.ts';
import { getIsLowContrastColorWithInterface } from '#common/colors/colorComparisonUtil.ts';
import { COLORS, type ColorPreset } from '#common/colors/colorConstants.ts';
import { isColorText } from '#common/colors/colorConversionUtil.ts';
import { getPreset } from '#common/colors/colorPresetsUtil.ts';
import { getColorToPersist } from '#common/colors/elementColorFormatUtil.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { Button } from '../../buttons/Button.tsx';
import { COLOR_POPUP_MODE, type ColorPopupMode } from './colorPopupConstants.ts';
import { DualColorIcon } from './DualColorIcon.tsx';
import './ColorButton.scss';

/** Gets stored forms: a preset's name, a colour text, or null for no colour. */
export type SetColor = (color: string | null, secondaryColor?: string | null) => void;

export type GetColorName = (color: string) => string | null;

type ColorButtonProps = {
  color: ColorPreset | string;
  secondaryColor?: string;
  isActive?: boolean;
  setColor?: SetColor;
  selectedType?: ElementType;
  /** Names a colour that is no preset. */
  getColorName?: GetColorName;
  /** The release of the button that opened the menu, and a right click, choose too. */
  isContextMenu?: boolean;
  colorPopupMode?: ColorPopupMode;
  className?: string;
};

const RIGHT_BUTTON = 2;

function getShownCss(color: ColorPreset | string, selectedType?: ElementType) {
  const table = getShownColorTable(selectedType);
  if (typeof color === 'string') return getColorCssValue(color, table);
  return color.css && color === getPreset(color.name, COLORS) ? getColorCssValue(color.name, table) : color.css;
}

/** Marks a colour that hardly stands out against this interface, or, by another class, against the other theme's. */
function getContrastClasses(css: string | null | undefined, isDark: boolean, isMobile: boolean) {
  if (!css) return isDark && !isMobile ? 'high-contrast-color' : 'low-contrast-color';
  return classNames({
    'low-contrast-color': getIsLowContrastColorWithInterface(css, isDark),
    'high-contrast-color': getIsLowContrastColorWithInterface(css, !isDark),
  });
}

function toWords(stored: string | null, getColorName?: GetColorName) {
  if (!stored) return 'No color';
  return (isColorText(stored) && getColorName?.(stored)) || capitalize(stored.replaceAll('_', ' '));
}

export function ColorButton(props: ColorButtonProps) {
  const { color, secondaryColor, isActive = false, setColor, selectedType, getColorName, isContextMenu } = props;
  const { colorPopupMode } = props;
  const stored = getColorToPersist(color);
  const css = getShownCss(color, selectedType);
  const name = toWords(stored, getColorName);
  const label = secondaryColor ? `${toWords(secondaryColor, getColorName)} on ${name}` : name;
  const isDark = useAppSelector(getThemeIsDarkMode);
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const choose = () => (secondaryColor ? setColor?.(stored, secondaryColor) : setColor?.(stored));

  const menuEvents = isContextMenu && {
    onMouseUp: (event: MouseEvent) => event.button === RIGHT_BUTTON && choose(),
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  };

  return (
    <Button
      className={classNames(
        'ColorButton selection-border',
        colorPopupMode,
        typeof color === 'object' && color.className,
        getContrastClasses(css, isDark, isMobile),
        props.className,
        { active: isActive, 'no-color': !css, 'remove-color': !css && colorPopupMode === COLOR_POPUP_MODE.COLOR_BAR },
      )}
      style={{ '--chip-color': css, '--ui-color-button-background': css } as CSSProperties}
      title={label}
      aria-label={label}
      aria-pressed={isActive}
      onClick={choose}
      {...menuEvents}
    >
      {secondaryColor && <DualColorIcon {...{ secondaryColor, selectedType }} />}
    </Button>
  );
}
