import type { Margins, Rect } from '#common/maths/geometry/geometryTypes.ts';

export type ViewportOptions = { excludeScrollbars?: boolean; insetMargins?: Partial<Margins> };
type Sides = Pick<Rect, 'top' | 'right' | 'bottom' | 'left'>;

export function scrollToBottom(element: Element) {
  element.scrollTop = element.scrollHeight;
}

/** In content coordinates: `x` and `y` are the scroll position, the four sides bound what is visible. */
export function getScrollViewportRect(element: HTMLElement, options?: ViewportOptions): Rect;
export function getScrollViewportRect(element: HTMLElement | null | undefined, options?: ViewportOptions): Rect | null;
export function getScrollViewportRect(
  element: HTMLElement | null | undefined,
  { excludeScrollbars = true, insetMargins }: ViewportOptions = {},
): Rect | null {
  if (!element) return null;

  const inset = { top: 0, right: 0, bottom: 0, left: 0, ...insetMargins };
  const bounds = element.getBoundingClientRect();
  const barWidth = excludeScrollbars ? element.offsetWidth - element.clientWidth : 0;
  const barHeight = excludeScrollbars ? element.offsetHeight - element.clientHeight : 0;
  const width = bounds.width - barWidth - inset.left - inset.right;
  const height = bounds.height - barHeight - inset.top - inset.bottom;
  const { scrollLeft: x, scrollTop: y } = element;
  const left = x + inset.left;
  const top = y + inset.top;
  return { x, y, top, right: left + width, bottom: top + height, left, width, height };
}

export function clientRectToScrollContentRect(element: Element, rect: Sides): Rect {
  const bounds = element.getBoundingClientRect();
  const x = rect.left - bounds.left - element.clientLeft + element.scrollLeft;
  const y = rect.top - bounds.top - element.clientTop + element.scrollTop;
  const width = rect.right - rect.left;
  const height = rect.bottom - rect.top;
  return { x, y, top: y, right: x + width, bottom: y + height, left: x, width, height };
}

/** What is larger than the viewport shows its start. */
function getShiftIntoView(start: number, end: number, viewStart: number, viewEnd: number) {
  if (start < viewStart) return start - viewStart;
  return end > viewEnd ? Math.min(end - viewEnd, start - viewStart) : 0;
}

/** The nearest scroll position that shows the target, in content coordinates; null when no scrolling is needed. */
export function getScrollIntoViewOffsets(element: HTMLElement, target: Sides, options?: ViewportOptions) {
  const view = getScrollViewportRect(element, options);
  const dx = getShiftIntoView(target.left, target.right, view.left, view.right);
  const dy = getShiftIntoView(target.top, target.bottom, view.top, view.bottom);
  return dx || dy ? { scrollLeft: view.x + dx, scrollTop: view.y + dy } : null;
}
