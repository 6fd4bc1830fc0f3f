import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { createGetRelativePositionFromEventFn } from './domEventUtil.ts';
import { clientToPagePosition } from './domUtil.ts';

type LongPress = { detail?: { clientX?: number; clientY?: number } | null } | null | undefined;

export const getClientPositionFromLongPress = (event: LongPress): Point => ({
  x: event?.detail?.clientX ?? 0,
  y: event?.detail?.clientY ?? 0,
});

export const getPagePositionFromLongPress = (event: LongPress) =>
  clientToPagePosition(getClientPositionFromLongPress(event));

export const getRelativePositionFromLongPressEvent = createGetRelativePositionFromEventFn(getPagePositionFromLongPress);
