import { getDrawing } from '#common/drawings/drawingModel.ts';
import { SKETCH_DEFAULT_FRAME } from '#common/drawings/sketches/sketchConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';

export function getDrawingFrame(element: MaybeElement): Size {
  const { width, height } = getDrawing(element) ?? SKETCH_DEFAULT_FRAME;
  return { width, height };
}

export function getDrawingAspectRatio(element: MaybeElement) {
  const { width, height } = getDrawingFrame(element);
  return width / height;
}

export const estimateDrawingHeight = (element: MaybeElement, width: number) => width / getDrawingAspectRatio(element);
