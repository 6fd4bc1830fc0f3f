import { DragInterpolationStyle } from '#client/element/dnd/dndConstants.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import { isAnnotation, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, getVectorMagnitude, scale, translate } from '#common/maths/geometry/point.ts';
import { radiansToDegrees } from '#common/maths/trigonometry.ts';

export const STANDARD_FRAME_TIME_MS = 1000 / 60;

const NO_CHANGE: Point = { x: 0, y: 0 };
const NO_ROTATION: Point = { x: 0, y: 0 };

const dnd = {
  /** In pixels of travel. */
  shadowMaxDist: 50,
  /** The growth in one frame. */
  shadowGrowRate: 0.05,
  shadowGrowRateTouch: 0.1,
  /** The share of the remaining way that a standard frame covers. */
  lerp_ratio_3d: 0.5,
  lerp_ratio_default: 0.6,
};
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

const getPositionLinearInterpolationRatio = (isThreeD: boolean) =>
  isThreeD ? dnd.lerp_ratio_3d : dnd.lerp_ratio_default;

function calculatePositionDelta(previous: Point, target: Point, isThreeD: boolean, dt: number) {
  const share = Math.min((getPositionLinearInterpolationRatio(isThreeD) * dt) / STANDARD_FRAME_TIME_MS, 1);
  return scale(share, difference(previous, target));
}

function calculateRotation(positionDelta: Point, previous: Point, maxRotation: number): Point {
  const direction = { x: -positionDelta.y, y: positionDelta.x };
  const wanted = scale(maxRotation / Math.max(getVectorMagnitude(direction), TILT.fullStep), direction);
  return translate(scale(TILT.damping, difference(previous, wanted)), previous);
}

const getDesiredShadowIntensity = (current: number, movement: Point, isTouch: boolean) =>
  isTouch ? 1 : Math.max(current, Math.min(getVectorMagnitude(movement) / dnd.shadowMaxDist, 1));

const getNextShadowIntensityGrowing = (current: number, desired: number, isTouch: boolean) =>
  Math.min(current + (isTouch ? dnd.shadowGrowRateTouch : dnd.shadowGrowRate), desired);

const getNoneInterpolatedState = (target: Point): InterpolatedDragState => ({
  groupPosition: target,
  elementRotation: NO_ROTATION,
  shadowIntensity: 1,
  targetOffset: NO_CHANGE,
  positionDelta: NO_CHANGE,
});

function getMultiDimensionInterpolatedState(step: DragStep): InterpolatedDragState {
  const { previous, target, movement, size, isTouch, dt } = step;
  const intensity = previous?.shadowIntensity ?? 0;
  const desired = getDesiredShadowIntensity(intensity, movement, isTouch);
  const shadowIntensity = getNextShadowIntensityGrowing(intensity, desired, isTouch);
  if (!previous) return { ...getNoneInterpolatedState(target), shadowIntensity };

  const isThreeD = step.style === DragInterpolationStyle.THREE_D;
  const positionDelta = calculatePositionDelta(previous.groupPosition, target, isThreeD, dt);
  const groupPosition = translate(positionDelta, previous.groupPosition);
  return {
    groupPosition,
    elementRotation: isThreeD
      ? calculateRotation(positionDelta, previous.elementRotation, getMaximumRotation(size))
      : NO_ROTATION,
    shadowIntensity,
    targetOffset: difference(target, groupPosition),
    positionDelta,
  };
}

export const getInterpolatedState = (step: DragStep) =>
  step.style === DragInterpolationStyle.NONE
    ? getNoneInterpolatedState(step.target)
    : getMultiDimensionInterpolatedState(step);

const exceeds = ({ x, y }: Point, limit: number) => Math.abs(x) > limit || Math.abs(y) > limit;

/** Whether the group would still move visibly if the pointer rested. */
export const getHasOutstandingChanges = ({ positionDelta, elementRotation }: InterpolatedDragState) =>
  exceeds(positionDelta, 0.5) || exceeds(elementRotation, 1);

/** Only a sheet that is dragged alone tilts. */
const getShouldRotateElements = ([element, ...others]: ElementLike[]) =>
  others.length === 0 && !isIconViewLike(element) && !isLine(element) && !isAnnotation(element);

/** Without the 3-D effects the preview sticks to the pointer. With them it follows softly. */
export function chooseInterpolationStyle(areDnd3dEffectsEnabled: boolean, draggedElements: ElementLike[]) {
  if (!areDnd3dEffectsEnabled) return DragInterpolationStyle.NONE;
  return getShouldRotateElements(draggedElements) ? DragInterpolationStyle.THREE_D : DragInterpolationStyle.TWO_D;
}
