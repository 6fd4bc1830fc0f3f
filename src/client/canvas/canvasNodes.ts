/** From the outside in: what scrolls, what sets how far, and what holds the elements and is zoomed. */
export type CanvasNodes = { viewport: HTMLElement; scrollArea: HTMLElement; canvasDocument: HTMLElement };

/** Neither on an element nor on a scroll bar, nor in a popup, whose events bubble to the canvas through its portal. */
export const isOnEmptyCanvas = ({ target }: { target: EventTarget | null }) =>
  target instanceof Element && target.matches('.CanvasScrollArea, .canvas-document');
