import { clamp } from 'es-toolkit';
import type { Margins, Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { containsPoint, isOverlapping } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { RECT_CORNERS, RECT_EDGES, type RectEdge } from '#common/maths/geometry/rect/rectConstants.ts';
import { getHorizontalCenter, getVerticalCenter } from '#common/maths/geometry/rect/rectPointUtils.ts';
import { EDGE_THRESHOLD_X, EDGE_THRESHOLD_Y } from './pointerConstants.ts';

export type RectCorner = keyof typeof RECT_CORNERS;

/** The point, where there is one, stands for the rectangle. */
export type PointerTarget = { targetPoint?: Point; targetRect: Rect };
type TargetInLayer = PointerTarget & { layerRect: Margins };

export const getTargetCenter = ({ targetPoint, targetRect }: PointerTarget) =>
  targetPoint ?? { x: getHorizontalCenter(targetRect), y: getVerticalCenter(targetRect) };

export const getTargetEdges = ({ targetPoint, targetRect }: PointerTarget): Margins =>
  targetPoint ? { left: targetPoint.x, right: targetPoint.x, top: targetPoint.y, bottom: targetPoint.y } : targetRect;

/** A rectangle that only touches a side cannot be seen; a point on it can. */
export const getIsTargetOutOfView = ({ targetPoint, targetRect, layerRect }: TargetInLayer) =>
  targetPoint ? !containsPoint(layerRect, targetPoint) : !isOverlapping(layerRect, targetRect);

const listEdges = (edges: Record<RectEdge, boolean>) =>
  [RECT_EDGES.left, RECT_EDGES.right, RECT_EDGES.top, RECT_EDGES.bottom].filter((edge) => edges[edge]);

export function getOverflowingEdges({ layerRect, ...target }: TargetInLayer) {
  const { left, right, top, bottom } = getTargetEdges(target);
  return listEdges({
    left: left < layerRect.left,
    right: right > layerRect.right,
    top: top < layerRect.top,
    bottom: bottom > layerRect.bottom,
  });
}

export const getIsTargetOverflowing = ({ targetRect, layerRect }: Omit<TargetInLayer, 'targetPoint'>) =>
  getOverflowingEdges({ targetRect, layerRect }).length > 0;

/** The sides that the whole target lies beyond. */
export function getCompletelyOverflowingEdges({ targetPoint, targetRect, layerRect }: TargetInLayer) {
  if (targetPoint) return getOverflowingEdges({ targetPoint, targetRect, layerRect });
  return listEdges({
    left: targetRect.right <= layerRect.left,
    right: targetRect.left >= layerRect.right,
    top: targetRect.bottom <= layerRect.top,
    bottom: targetRect.top >= layerRect.bottom,
  });
}

export function getOverflowingCorner({ layerRect, ...target }: TargetInLayer): RectCorner | null {
  const edges = getOverflowingEdges({ ...target, targetPoint: getTargetCenter(target), layerRect });
  if (edges.length !== 2) return null;
  const isRight = edges.includes(RECT_EDGES.right);
  if (edges.includes(RECT_EDGES.top)) return isRight ? RECT_CORNERS.TOP_RIGHT : RECT_CORNERS.TOP_LEFT;
  return isRight ? RECT_CORNERS.BOTTOM_RIGHT : RECT_CORNERS.BOTTOM_LEFT;
}

/** The corner near a target that lies beyond one edge, close to its end. */
export function getNearbyCorner({ targetRect, layerRect }: Omit<TargetInLayer, 'targetPoint'>): RectCorner | null {
  const edges = getCompletelyOverflowingEdges({ targetRect, layerRect });
  if (edges.length === 2) return getOverflowingCorner({ targetRect, layerRect });
  const [edge] = edges;
  if (!edge) return null;

  const { x, y } = getTargetCenter({ targetRect });
  const isNearLeft = x < layerRect.left + EDGE_THRESHOLD_X;
  const isNearRight = x > layerRect.right - EDGE_THRESHOLD_X;
  const isNearTop = y < layerRect.top + EDGE_THRESHOLD_Y;
  const isNearBottom = y > layerRect.bottom - EDGE_THRESHOLD_Y;
  const choose = (isFirst: boolean, first: RectCorner, isSecond: boolean, second: RectCorner) =>
    (isFirst && first) || (isSecond && second) || null;
  switch (edge) {
    case RECT_EDGES.top:
      return choose(isNearLeft, RECT_CORNERS.TOP_LEFT, isNearRight, RECT_CORNERS.TOP_RIGHT);
    case RECT_EDGES.bottom:
      return choose(isNearLeft, RECT_CORNERS.BOTTOM_LEFT, isNearRight, RECT_CORNERS.BOTTOM_RIGHT);
    case RECT_EDGES.left:
      return choose(isNearTop, RECT_CORNERS.TOP_LEFT, isNearBottom, RECT_CORNERS.BOTTOM_LEFT);
    default:
      return choose(isNearTop, RECT_CORNERS.TOP_RIGHT, isNearBottom, RECT_CORNERS.BOTTOM_RIGHT);
  }
}

/** Where along the edge the target's pointer belongs. */
export function getClampedEdgeCenter({ targetRect, layerRect, edge }: TargetInLayer & { edge: RectEdge }) {
  const { x, y } = getTargetCenter({ targetRect });
  return edge === RECT_EDGES.left || edge === RECT_EDGES.right
    ? clamp(y, layerRect.top, layerRect.bottom)
    : clamp(x, layerRect.left, layerRect.right);
}
