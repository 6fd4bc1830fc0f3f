import type { CSSProperties } from 'react';
import { DualColorIcon } from '#client/components/colors/popup/DualColorIcon.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import './ColorToolIcon.scss';

type ColorToolIconProps = {
  /** A CSS value, like `backgroundColor`. */
  color?: string | null;
  backgroundColor?: string | null;
  secondaryColor?: string | null;
  isActive?: boolean;
  selectedType?: string;
  selectedStatus?: string | null;
  supportColorBar?: boolean;
  supportBackgroundColor?: boolean;
  className?: string;
};

/** The picture of a colour tool: the selection's colours in small. */
export function ColorToolIcon(props: ColorToolIconProps) {
  const { color, secondaryColor, selectedType, supportColorBar, supportBackgroundColor } = props;
  const fill = supportColorBar ? props.backgroundColor : color;
  const className = classNames('ColorToolIcon', selectedType, props.selectedStatus, props.className, {
    active: props.isActive,
    'no-color': !color && !supportColorBar,
    transparent: fill === BACKGROUND_COLORS.TRANSPARENT.css,
    'show-color-bar': supportColorBar && color,
    'show-dual-color': fill && secondaryColor,
    'support-color-bar': supportColorBar,
    'support-background-color background-color-target': supportBackgroundColor,
    'color-target': !supportColorBar,
  });

  return (
    <span className={className} style={{ '--chip-color': fill } as CSSProperties}>
      {fill && secondaryColor && <DualColorIcon {...{ secondaryColor, selectedType }} />}
      {supportColorBar && <span className="color-bar-icon color-target" style={{ background: color ?? undefined }} />}
    </span>
  );
}
