import type { Point } from '#common/maths/geometry/geometryTypes.ts';

const viewsByElementId = new Map<string, Set<object>>();
let canvasViewport: HTMLElement | null = null;

const getCanvasViewportScrollAsPoint = (): Point => ({
  x: canvasViewport?.scrollLeft ?? 0,
  y: canvasViewport?.scrollTop ?? 0,
});

/** Knows which measured views are mounted, and where the canvas is. Without a canvas, points are the window's. */
export const measurementsRegistry = {
  registerElement(id: string, view: object) {
    viewsByElementId.set(id, (viewsByElementId.get(id) ?? new Set()).add(view));
  },

  removeElement(id: string, view: object) {
    const views = viewsByElementId.get(id);
    views?.delete(view);
    if (!views?.size) viewsByElementId.delete(id);
  },

  getElementReferenceCount: (id: string) => viewsByElementId.get(id)?.size ?? 0,

  registerCanvasViewport(node: HTMLElement) {
    canvasViewport = node;
  },

  removeCanvasViewport() {
    canvasViewport = null;
  },

  getCanvasViewportDomElement: () => canvasViewport,

  getCanvasViewportScrollAsPoint,

  /** Added to a point of the window, it gives the point in the scrolled content of the canvas. */
  getCanvasViewportTranslation(): Point {
    const { x, y } = getCanvasViewportScrollAsPoint();
    const { left = 0, top = 0 } = canvasViewport?.getBoundingClientRect() ?? {};
    return { x: x - left, y: y - top };
  },
};
