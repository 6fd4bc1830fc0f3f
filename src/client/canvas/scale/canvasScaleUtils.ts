import { clamp } from 'es-toolkit';
import { ELEMENT_DEFAULT_WIDTH } from '#common/elements/elementConstants.ts';
import type { Point, Rect, Size } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { addPadding } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { MAXIMUM_SCALING_FACTOR } from '../zoom/zoomConstants.ts';
import { getCentredPicture, type Picture } from '../zoom/zoomPicture.ts';
import { getMinimumRatio } from '../zoom/zoomScaleUtils.ts';

const BOARD_PADDING_GRID_POINTS = 4;

export type OverviewLayout = { elementBoundingRect: Rect; viewport: Size; gridSize: number; isInboxOpen: boolean };

/** The picture that shows the whole board, however small that makes it. */
export function getOverviewPicture({ elementBoundingRect, viewport, gridSize }: OverviewLayout): Picture {
  const padding = BOARD_PADDING_GRID_POINTS * gridSize;
  const ratio = getMinimumRatio(viewport, addPadding(padding, padding, elementBoundingRect));
  const scaleFactor = Math.min(ratio, MAXIMUM_SCALING_FACTOR);
  return getCentredPicture(elementBoundingRect, scaleFactor, viewport);
}

/** The scroll that brings the clicked point to the middle at full size, as far as the content's edges allow. */
export function getReturnCanvasScrollOnClick(point: Point, layout: OverviewLayout): Point {
  const { elementBoundingRect, viewport, gridSize, isInboxOpen } = layout;
  const padding = BOARD_PADDING_GRID_POINTS * gridSize;
  const right = elementBoundingRect.right + padding + (isInboxOpen ? 0 : ELEMENT_DEFAULT_WIDTH * gridSize);
  const bottom = elementBoundingRect.bottom + padding;
  const getScroll = (middle: number, end: number, length: number) =>
    Math.round(clamp(middle - length / 2, 0, Math.max(0, end - length)));
  return getPoint(getScroll(point.x, right, viewport.width), getScroll(point.y, bottom, viewport.height));
}
