import type { CSSProperties, ReactNode } from 'react';
import { ElementIconBase } from '#client/components/elementIcon/ElementIcon.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { getIsLightIconViewColor } from '#common/colors/colorComparisonUtil.ts';
import { ICON_VIEW_COLORS } from '#common/colors/colorConstants.ts';
import type { ElementColor } from '#common/colors/colorConversionUtil.ts';
import type { MaybeIcon } from '#common/icons/iconUtils.ts';
import { getColorCssValue } from '../../utils/elementColorStyleUtils.ts';
import { BOARD_ICON_SIZE } from './boardMarkUtils.ts';
import './BoardIconView.scss';

type BoardIconViewProps = {
  icon: MaybeIcon;
  color?: ElementColor;
  secondaryColor?: ElementColor;
  /** The side of the icon, in grid units. */
  size?: number;
  isSelected?: boolean;
  className?: string;
  /** Marks that stand on the tile. */
  children?: ReactNode;
};

/** The coloured square that stands for a board. */
export function BoardIconView(props: BoardIconViewProps) {
  const { icon, color, secondaryColor, size = BOARD_ICON_SIZE, isSelected, children } = props;
  const background = color === ICON_VIEW_COLORS.NONE.name ? null : getColorCssValue(color, ICON_VIEW_COLORS);
  const isLight = background !== null && getIsLightIconViewColor(color);
  const style = { '--board-icon-size': `${size}rem`, '--ws-board-icon-background-color': background };

  return (
    <div
      className={classNames('BoardIconView', props.className, { selected: isSelected })}
      style={style as CSSProperties}
    >
      <ElementIconBase
        icon={icon}
        isDarkBackground={!isLight}
        secondaryColor={getColorCssValue(secondaryColor, ICON_VIEW_COLORS)}
        isSelected={isSelected}
        showLoading
        enableFade
      />
      {children}
    </div>
  );
}
