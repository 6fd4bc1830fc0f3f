import type { Point } from '#common/maths/geometry/geometryTypes.ts';

export const getDomElementId = (elementId: string) => `el-${elementId}`;

export const clientToPagePosition = ({ x, y }: Point): Point => ({ x: x + window.scrollX, y: y + window.scrollY });

export function pageToElementPosition({ x, y }: Point, element: Element): Point {
  const { left, top } = element.getBoundingClientRect();
  const corner = clientToPagePosition({ x: left, y: top });
  return { x: x - corner.x, y: y - corner.y };
}

export const preventDefault = (event: { preventDefault(): void }) => event.preventDefault();

/** For a press: an editor keeps the focus and its selection, while another button gives its focus up as usual. */
export function keepEditorFocus(event: { preventDefault(): void }) {
  event.preventDefault();
  if (document.activeElement instanceof HTMLButtonElement) document.activeElement.blur();
}

/** For a press among several controls: only a field takes the focus. */
export function keepFocusFromButtons(event: { target: EventTarget; preventDefault(): void }) {
  if (event.target instanceof Element && !event.target.closest('input, select')) event.preventDefault();
}

export const stopEventPropagation = (event: { stopPropagation(): void }) => event.stopPropagation();

export const getWindowInnerSize = (): [width: number, height: number] => [window.innerWidth, window.innerHeight];

export const getIsPageVisible = () => !document.hidden;
