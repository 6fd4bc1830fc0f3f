/** From the outside in: what scrolls, what sets how far, and what holds the elements and is zoomed. */
export type CanvasNodes = { viewport: HTMLElement; scrollArea: HTMLElement; canvasDocument: HTMLElement };

/** Whether an event is off the elements, the scroll bars and the popups, whose events bubble here through a portal. */
export const isOnEmptyCanvas = ({ target }: { target: EventTarget | null }) =>
  target instanceof Element && target.matches('.CanvasScrollArea, .canvas-document');
