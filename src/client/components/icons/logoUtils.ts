export const LOGO_FILL = '#31303a';

/** A squared Q in the middle of a box of `size`: a square of `side`, open where the tail leaves it. */
export function getLogoPath(size: number, strokeWidth: number, side: number) {
  const mid = size / 2;
  const lo = mid - side / 2 + strokeWidth / 2;
  const hi = size - lo;
  return `M ${mid} ${hi} L ${lo} ${hi} L ${lo} ${lo} L ${hi} ${lo} L ${hi} ${mid} M ${mid} ${mid} L ${hi} ${hi}`;
}
