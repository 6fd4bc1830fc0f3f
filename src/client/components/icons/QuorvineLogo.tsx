/*
 * Draws the logo as two svgs of equal size in one box: a filled disc, and the mark as a single
 * stroked path. Only the second one gets the "animate" class.
 */
import { classNames } from '../../utils/classNames.ts';
import { getLogoPath, LOGO_FILL } from './logoUtils.ts';
import './QuorvineLogo.scss';

const DEFAULT_SIZE = 62;
const LOGO_RATIO = 0.5;
/**
 * With the default size of 62 the line is 3.875 px wide and the mark 31 px; at 32 they are 2 px
 * and 16 px.
 */
const LINE_THICKNESS_RATIO = 1 / 16;

type QuorvineLogoProps = {
  className?: string;
  /** In pixels, like `strokeWidth` and `logoSize`. */
  size?: number;
  fill?: string;
  stroke?: string;
  animate?: boolean;
  strokeWidth?: number;
  /** The side of the mark on the disc. */
  logoSize?: number;
};

export function QuorvineLogo({
  className,
  size = DEFAULT_SIZE,
  fill = LOGO_FILL,
  stroke = '#ffffff',
  animate = true,
  strokeWidth = size * LINE_THICKNESS_RATIO,
  logoSize = size * LOGO_RATIO,
}: QuorvineLogoProps) {
  // Both svgs share this box, so one unit is one pixel in each and the centre of the disc is at
  // `size / 2`.
  const box = { width: size, height: size, viewBox: `0 0 ${size} ${size}` };
  return (
    <div className={classNames('QuorvineLogo', className)} style={{ width: size, height: size }}>
      <svg className="path logo-spinner-circle" {...box} aria-hidden="true">
        <circle cx={size / 2} cy={size / 2} r={size / 2} fill={fill} />
      </svg>
      <svg className={classNames('logo-spinner-icon', { animate })} {...box} aria-hidden="true">
        <path
          d={getLogoPath(size, strokeWidth, logoSize)}
          pathLength={1}
          fill="none"
          stroke={stroke}
          strokeWidth={strokeWidth}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </svg>
    </div>
  );
}
