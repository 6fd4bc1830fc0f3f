import { getDrawing } from '#common/drawings/drawingModel.ts';
import { turnDrawing } from '#common/drawings/turnDrawing.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getImageRotation } from '#common/images/imageRotation.ts';

/** The content changes that turn an image's drawing along with its picture. */
export function getTurnedDrawingChanges(element: MaybeElement, rotate: number) {
  const drawing = getDrawing(element);
  const degrees = rotate - getImageRotation(element);
  return drawing && degrees !== 0 ? { drawing: turnDrawing(drawing, degrees) } : {};
}
