/*
 * Draws a panel's arrow as an SVG triangle that fills the given width and height.
 */
import type { CSSProperties, Ref } from 'react';

/**
 * At 13 by 8, the path runs from (0, 8) to the tip at (6.5, 0), on to (13, 8), and closes.
 */
type FloatingPanelArrowProps = {
  width: number;
  height: number;
  color?: string;
  strokeColor?: string;
  strokeWidth?: number;
  style?: CSSProperties;
  ref?: Ref<HTMLDivElement>;
};

/** The arrow points up; its panel turns it. */
export const FloatingPanelArrow = ({
  width,
  height,
  color,
  strokeColor,
  strokeWidth,
  style,
  ref,
}: FloatingPanelArrowProps) => (
  <div ref={ref} className="arrow" style={style}>
    <svg width={width} height={height} viewBox={`0 0 ${width} ${height}`} aria-hidden="true">
      <path
        d={`M0 ${height}L${width / 2} 0L${width} ${height}Z`}
        fillRule="evenodd"
        style={{ fill: color, stroke: strokeColor, strokeWidth }}
      />
    </svg>
  </div>
);
