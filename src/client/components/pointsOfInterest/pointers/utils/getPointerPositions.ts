import type { Margins, Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { getAngleBetween } from '#common/maths/geometry/point.ts';
import { DIRECTION, type Direction } from './pointerConstants.ts';
import {
  getIsTargetOutOfView,
  getIsTargetOverflowing,
  getTargetCenter,
  getTargetEdges,
  type PointerTarget,
} from './pointerOverflowUtils.ts';

const DEFAULT_MARGIN = 20;

/** The margin is kept between a pointer's box and its target, and between the box and the layer's sides. */
type Placement = PointerTarget & { pointerRect: Size; layerRect: Margins; margin: number };
type ContentPosition = { top: number; left: number };

function getDirectionOutOfView({ layerRect, ...target }: PointerTarget & { layerRect: Margins }) {
  const { x, y } = getTargetCenter(target);
  const vertical = (y <= layerRect.top && DIRECTION.NORTH) || (y >= layerRect.bottom && DIRECTION.SOUTH);
  const horizontal = (x >= layerRect.right && DIRECTION.EAST) || (x <= layerRect.left && DIRECTION.WEST);
  return vertical && horizontal ? DIRECTION[`${vertical}_${horizontal}`] : horizontal || vertical;
}

/** Beside a target in view, the box changes to the other side where it would not fit. */
export function getPointerDirection({
  pointerRect,
  layerRect,
  preferredDirection = DIRECTION.SOUTH,
  margin,
  ...target
}: Placement & { preferredDirection?: Direction }): Direction {
  const outward = getIsTargetOutOfView({ ...target, layerRect }) && getDirectionOutOfView({ ...target, layerRect });
  if (outward) return outward;

  const { left, right, top, bottom } = getTargetEdges(target);
  const height = pointerRect.height + margin;
  const width = pointerRect.width + margin;
  switch (preferredDirection) {
    case DIRECTION.WEST:
      return layerRect.right < right + width ? DIRECTION.EAST : preferredDirection;
    case DIRECTION.EAST:
      return layerRect.left > left - width ? DIRECTION.WEST : preferredDirection;
    case DIRECTION.SOUTH:
      return layerRect.top > top - height ? DIRECTION.NORTH : preferredDirection;
    case DIRECTION.NORTH:
      return layerRect.bottom < bottom + height ? DIRECTION.SOUTH : preferredDirection;
    default:
      return preferredDirection;
  }
}

/** The lower limit wins where the layer is too narrow for both. */
const hold = (value: number, lower: number, upper: number) => Math.round(Math.max(lower, Math.min(upper, value)));

export function getContentPosition({
  pointerRect: { width, height },
  layerRect,
  pointerDirection,
  margin,
  ...target
}: Placement & { pointerDirection: Direction }): ContentPosition {
  const { x, y } = getTargetCenter(target);
  const edges = getTargetEdges(target);
  const centred = { top: y - height / 2, left: x - width / 2 };
  const placements: Partial<Record<Direction, ContentPosition>> = {
    NORTH: { ...centred, top: edges.bottom + margin },
    SOUTH: { ...centred, top: edges.top - (height + margin) },
    EAST: { ...centred, left: edges.left - (width + margin) },
    WEST: { ...centred, left: edges.right + margin },
  };
  const { top, left } = placements[pointerDirection] ?? { ...centred, top: y - (height + margin) };
  return {
    top: hold(top, layerRect.top + margin, layerRect.bottom - (height + margin)),
    left: hold(left, layerRect.left + margin, layerRect.right - (width + margin)),
  };
}

type PlacedPointer = PointerTarget & { pointerRect: Size; contentPosition: ContentPosition };

/** In radians, clockwise from the right. */
export function getPointerAngle({ pointerRect, contentPosition, ...target }: PlacedPointer) {
  const center: Point = {
    x: contentPosition.left + pointerRect.width / 2,
    y: contentPosition.top + pointerRect.height / 2,
  };
  return getAngleBetween(center, getTargetCenter(target));
}

type PointerPositionOptions = Omit<Placement, 'margin'> & { margin?: number; preferredDirection?: Direction };

export function getPointerPositions({
  preferredDirection,
  margin = DEFAULT_MARGIN,
  ...options
}: PointerPositionOptions) {
  const placement = { ...options, margin };
  const { targetPoint, targetRect, pointerRect, layerRect } = options;
  const pointerDirection = getPointerDirection({ ...placement, preferredDirection });
  const contentPosition = getContentPosition({ ...placement, pointerDirection });
  return {
    contentPosition,
    arrowRotation: getPointerAngle({ targetPoint, targetRect, pointerRect, contentPosition }),
    isTargetOverflowing: getIsTargetOverflowing({ targetRect, layerRect }),
  };
}
