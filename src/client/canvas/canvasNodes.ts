/** From the outside in: what scrolls, what sets how far, and what holds the elements and is zoomed. */
export type CanvasNodes = { viewport: HTMLElement; scrollArea: HTMLElement; canvasDocument: HTMLElement };
