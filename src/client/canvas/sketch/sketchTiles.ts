import { groupBy } from 'es-toolkit';
import { BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import { getBackground } from '#common/elements/utils/elementPropertyUtils.ts';
import { getColorCssValue } from '../../element/utils/elementColorStyleUtils.ts';
import type { ElementBox, PlaneArea } from '../layout/elementBoxes.ts';

// Everything here is in grid units on the board's plane.
const TILE_SIZE = 250;
const TEXT = { insetX: 1.6, insetY: 2.5, lineHeight: 2.6, mostLines: 12, lastLineShare: 0.6 };

const getTileIndex = (position: number) => Math.floor(position / TILE_SIZE);

/** The same area for as long as the view stays within the same tiles, so that a scroll seldom redraws one. */
export const getTiledArea = ({ left, top, right, bottom }: PlaneArea): PlaneArea => ({
  left: (getTileIndex(left) - 1) * TILE_SIZE,
  top: (getTileIndex(top) - 1) * TILE_SIZE,
  right: (getTileIndex(right) + 2) * TILE_SIZE,
  bottom: (getTileIndex(bottom) + 2) * TILE_SIZE,
});

/** A tile's number is only a name: no board is a thousand tiles across. */
export const groupByTile = (boxes: readonly ElementBox[]) =>
  groupBy(boxes, ({ left, top }) => getTileIndex(top) * 1000 + getTileIndex(left));

/** Plain paper has an empty key. */
export const groupByPaper = (boxes: readonly ElementBox[]) =>
  groupBy(boxes, ({ element }) => getColorCssValue(getBackground(element)?.color, BACKGROUND_COLORS) ?? '');

export const getOutlinePath = ({ left, top, right, bottom }: PlaneArea) =>
  `M${left} ${top}H${right}V${bottom}H${left}Z`;

/** Strokes that stand for lines of text. */
export function getTextPath({ left, top, right, bottom }: PlaneArea) {
  const { insetX, insetY, lineHeight, mostLines, lastLineShare } = TEXT;
  const count = Math.min(mostLines, Math.max(1, Math.round((bottom - top - 2 * insetY) / lineHeight) + 1));
  const width = right - left - 2 * insetX;

  return Array.from({ length: count }, (_, line) => {
    const length = Math.round(line === count - 1 ? width * lastLineShare : width);
    return `M${left + insetX} ${(top + insetY + line * lineHeight).toFixed(1)}h${length}`;
  }).join('');
}
