import { memo } from 'react';
import type { ElementColor } from '#common/colors/colorConversionUtil.ts';
import { getColorCssValue } from '../../element/utils/elementColorStyleUtils.ts';
import { classNames } from '../../utils/classNames.ts';
import './ColorBar.scss';

const COLOR_BAR_ORIENTATIONS = { TOP: 'top', LEFT: 'left' } as const;

type ColorBarProps = {
  colorName?: ElementColor;
  isSelected?: boolean;
  isEditing?: boolean;
  orientation?: (typeof COLOR_BAR_ORIENTATIONS)[keyof typeof COLOR_BAR_ORIENTATIONS];
};

export const ColorBar = memo(function ColorBar({
  colorName,
  isSelected,
  isEditing,
  orientation = COLOR_BAR_ORIENTATIONS.TOP,
}: ColorBarProps) {
  return (
    <div
      className={classNames('ColorBar', orientation, { 'color-target': isSelected || isEditing })}
      style={{ backgroundColor: getColorCssValue(colorName) ?? undefined }}
    />
  );
});
