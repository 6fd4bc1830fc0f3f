import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { pageToElementPosition } from './domUtil.ts';

export const getClientPoint = ({ clientX, clientY }: { clientX: number; clientY: number }): Point => ({
  x: clientX,
  y: clientY,
});

export const getMouseEventPagePosition = (event: { pageX: number; pageY: number }): Point => ({
  x: event.pageX,
  y: event.pageY,
});

export const createGetRelativePositionFromEventFn =
  <Event>(getPagePosition: (event: Event) => Point) =>
  (event: Event, element: Element) =>
    pageToElementPosition(getPagePosition(event), element);

export const getRelativePositionFromDomEvent = createGetRelativePositionFromEventFn(getMouseEventPagePosition);
