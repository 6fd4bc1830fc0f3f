import { equals } from '#common/maths/geometry/point.ts';
import { IDENTITY_MATRIX, setScale, setTranslation } from '#common/maths/matrix/matrixUtils.ts';
import type { CanvasNodes } from '../canvasNodes.ts';
import { NO_TRANSLATION, type Zoom } from './zoomConstants.ts';
import type { ZoomCanvasProperties } from './zoomScrollAreaSizeUtils.ts';

/** An unzoomed document gets no transform: one would cost its text the sharp antialiasing. */
export function renderTransformationMatrixCSS(element: HTMLElement, { scale, translation }: Zoom) {
  const transformationMatrix = setTranslation(setScale(IDENTITY_MATRIX, scale), translation);
  element.style.transform =
    scale === 1 && equals(translation, NO_TRANSLATION) ? '' : `matrix3d(${transformationMatrix.join(',')})`;
}

/** Writes the scroll last: the browser allows it only once the area has its size. */
export function renderScrollAndTransformation(
  { viewport, scrollArea, canvasDocument }: CanvasNodes,
  { zoom, scrollAreaSize, canvasScroll }: ZoomCanvasProperties,
) {
  renderTransformationMatrixCSS(canvasDocument, zoom);
  scrollArea.style.width = `${scrollAreaSize.width}px`;
  scrollArea.style.height = `${scrollAreaSize.height}px`;
  viewport.scrollTo(canvasScroll.x, canvasScroll.y);
}
