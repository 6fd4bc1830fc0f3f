import { clamp } from 'es-toolkit';
import { ELEMENT_DEFAULT_WIDTH } from '#common/elements/elementConstants.ts';
import type { Point, Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { addPadding } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { MAXIMUM_SCALING_FACTOR } from '../zoom/zoomConstants.ts';
import { getCentredPicture, type Picture } from '../zoom/zoomPicture.ts';
import { getMinimumRatio } from '../zoom/zoomScaleUtils.ts';

const BOARD_PADDING_GRID_POINTS = 4;

export type OverviewLayout = { elementsRect: Rect; viewport: Size; gridSize: number; isInboxOpen: boolean };

/** The whole board, however small that makes it. */
export function getOverviewPicture({ elementsRect, viewport, gridSize }: OverviewLayout): Picture {
  const padding = BOARD_PADDING_GRID_POINTS * gridSize;
  const ratio = getMinimumRatio(viewport, addPadding(padding, padding, elementsRect));
  return getCentredPicture(elementsRect, Math.min(ratio, MAXIMUM_SCALING_FACTOR), viewport);
}

/** At full size, with the point of the document in the middle, as far as the content's edges allow. */
export function getReturnPicture(point: Point, layout: OverviewLayout): Picture {
  const { elementsRect, viewport, gridSize, isInboxOpen } = layout;
  const padding = BOARD_PADDING_GRID_POINTS * gridSize;
  const right = elementsRect.right + padding + (isInboxOpen ? 0 : ELEMENT_DEFAULT_WIDTH * gridSize);
  const bottom = elementsRect.bottom + padding;
  const getCorner = (middle: number, end: number, length: number) =>
    0 - Math.round(clamp(middle - length / 2, 0, Math.max(0, end - length)));
  return {
    scale: 1,
    corner: getPoint(getCorner(point.x, right, viewport.width), getCorner(point.y, bottom, viewport.height)),
  };
}
