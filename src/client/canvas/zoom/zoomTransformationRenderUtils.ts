import {
  getScale,
  getTranslationX,
  getTranslationY,
  type TransformationMatrix,
} from '#common/maths/matrix/matrixUtils.ts';

const changesNothing = (matrix: TransformationMatrix) =>
  getScale(matrix) === 1 && getTranslationX(matrix) === 0 && getTranslationY(matrix) === 0;

/** An unzoomed document gets no transform: one would cost its text the sharp antialiasing. */
export function renderTransformationMatrixCSS(element: HTMLElement | null, matrix: TransformationMatrix) {
  if (element) element.style.transform = changesNothing(matrix) ? '' : `matrix3d(${matrix.join(',')})`;
}
