import type { ElementLike } from '#common/elements/elementModel.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import { isAnnotation, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, getVectorMagnitude, scale, translate } from '#common/maths/geometry/point.ts';
import { radiansToDegrees } from '#common/maths/trigonometry.ts';
import { DragInterpolationStyle } from '../../../element/dnd/dndConstants.ts';

export const STANDARD_FRAME_TIME_MS = 1000 / 60;

const NO_CHANGE: Point = { x: 0, y: 0 };

/** The shadow is full after this many pixels of travel, and grows by so much in a frame. */
const SHADOW = { maxDistance: 50, growRate: 0.05, growRateTouch: 0.1 };
/** The share of the remaining way that a standard frame covers. */
const FOLLOW_RATIO = { threeD: 0.5, twoD: 0.6 };
/** Angles in degrees, lengths in pixels. A step of `fullStep` asks for the whole angle. */
const TILT = { max: 25, unmeasured: 20, damping: 0.2, fullStep: 10, referenceLength: 110, largestSize: 1000 };

export type InterpolatedDragState = {
  groupPosition: Point;
  /** About the horizontal and the vertical axis, in degrees. */
  elementRotation: Point;
  shadowIntensity: number;
  /** How far the group lags behind where it is heading. */
  targetOffset: Point;
  positionDelta: Point;
};

export type DragStep = {
  style: DragInterpolationStyle;
  previous?: InterpolatedDragState;
  target: Point;
  /** The pointer's travel since the drag began. */
  movement: Point;
  /** The longest side among the previews. */
  size: number;
  isTouch: boolean;
  dt: number;
};

/** Larger elements tilt less, so that their edges swing about as far as those of small ones. */
export function getMaximumRotation(size: number) {
  if (size === 0) return TILT.unmeasured;
  if (size > TILT.largestSize) return 0;
  return Math.min(TILT.max, radiansToDegrees(Math.asin(Math.min(TILT.referenceLength / size, 1))));
}

function calculateRotation(positionDelta: Point, previous: Point, maxRotation: number): Point {
  const direction = { x: -positionDelta.y, y: positionDelta.x };
  const wanted = scale(maxRotation / Math.max(getVectorMagnitude(direction), TILT.fullStep), direction);
  return translate(scale(TILT.damping, difference(previous, wanted)), previous);
}

function getNextShadowIntensity({ previous, movement, isTouch }: DragStep) {
  const current = previous?.shadowIntensity ?? 0;
  const desired = isTouch ? 1 : Math.max(current, getVectorMagnitude(movement) / SHADOW.maxDistance);
  return Math.min(current + (isTouch ? SHADOW.growRateTouch : SHADOW.growRate), desired, 1);
}

export function getInterpolatedState(step: DragStep): InterpolatedDragState {
  const { style, previous, target, size, dt } = step;
  const atTarget = {
    groupPosition: target,
    elementRotation: NO_CHANGE,
    targetOffset: NO_CHANGE,
    positionDelta: NO_CHANGE,
  };
  if (style === DragInterpolationStyle.NONE) return { ...atTarget, shadowIntensity: 1 };

  const shadowIntensity = getNextShadowIntensity(step);
  if (!previous) return { ...atTarget, shadowIntensity };

  const isThreeD = style === DragInterpolationStyle.THREE_D;
  const share = Math.min(((isThreeD ? FOLLOW_RATIO.threeD : FOLLOW_RATIO.twoD) * dt) / STANDARD_FRAME_TIME_MS, 1);
  const positionDelta = scale(share, difference(previous.groupPosition, target));
  const groupPosition = translate(positionDelta, previous.groupPosition);
  const elementRotation = isThreeD
    ? calculateRotation(positionDelta, previous.elementRotation, getMaximumRotation(size))
    : NO_CHANGE;
  return {
    groupPosition,
    elementRotation,
    shadowIntensity,
    positionDelta,
    targetOffset: difference(target, groupPosition),
  };
}

const exceeds = ({ x, y }: Point, limit: number) => Math.abs(x) > limit || Math.abs(y) > limit;

/** Whether the group would still move visibly if the pointer rested. */
export const getHasOutstandingChanges = ({ positionDelta, elementRotation }: InterpolatedDragState) =>
  exceeds(positionDelta, 0.5) || exceeds(elementRotation, 1);

/** Without the 3-D effects the preview sticks to the pointer. With them it follows softly, and a single sheet tilts. */
export function chooseInterpolationStyle(areDnd3dEffectsEnabled: boolean, draggedElements: ElementLike[]) {
  if (!areDnd3dEffectsEnabled) return DragInterpolationStyle.NONE;
  const [element, ...others] = draggedElements;
  const isSheet = !isIconViewLike(element) && !isLine(element) && !isAnnotation(element);
  return isSheet && others.length === 0 ? DragInterpolationStyle.THREE_D : DragInterpolationStyle.TWO_D;
}
