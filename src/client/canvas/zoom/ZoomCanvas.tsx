import { useLayoutEffect } from 'react';
import { IDENTITY_MATRIX, setScale, setTranslation } from '#common/maths/matrix/matrixUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { CanvasNodes } from '../canvasNodes.ts';
import { getCanvasZoom } from '../store/canvasSelector.ts';
import { renderTransformationMatrixCSS } from './zoomTransformationRenderUtils.ts';

/** Owns the transform of the canvas document. It lives as long as one board is shown. */
export function ZoomCanvas({ nodes }: { nodes: CanvasNodes }) {
  const { scale, translation } = useAppSelector(getCanvasZoom);

  useLayoutEffect(() => {
    renderTransformationMatrixCSS(nodes.canvasDocument, setTranslation(setScale(IDENTITY_MATRIX, scale), translation));
  }, [nodes, scale, translation]);

  return null;
}
