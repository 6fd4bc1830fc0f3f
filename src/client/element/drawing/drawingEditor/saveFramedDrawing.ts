import { getDrawingFallbackColor } from '#common/drawings/drawingColors.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import { turnDrawing } from '#common/drawings/turnDrawing.ts';
import { getImageRotation } from '#common/images/imageRotation.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import type { AppThunk } from '../../../store/storeTypes.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';

/** `imageRotation` is how the picture was turned when its editor opened. */
export type FramedTarget = { elementId: string; frame: Size; imageRotation: number };

export const saveFramedDrawing =
  (paths: DrawingPaths, { elementId, frame, ...opened }: FramedTarget, touchedStrokeIds: string[]): AppThunk =>
  (dispatch, getState) => {
    const drawn = createDrawing(paths, frame, getDrawingFallbackColor);
    // Somebody may have turned the picture a moment ago, which is what closes its editor.
    const imageRotation = getImageRotation(getElementByIdSelector(getState(), { elementId }));
    const drawing = drawn && turnDrawing(drawn, imageRotation - opened.imageRotation);
    dispatch(updateElement({ id: elementId, changes: { drawing }, touchedStrokeIds, imageRotation }));
  };
