import { isEqual } from 'es-toolkit';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { drawingReplay } from '#client/utils/undoRedo/drawingReplay.ts';
import { getDrawingFallbackColor } from '#common/drawings/drawingColors.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { type DrawingPaths, getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import { SKETCH_DEFAULT_WIDTH } from '#common/drawings/sketches/sketchConstants.ts';
import { turnDrawing } from '#common/drawings/turnDrawing.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getBackground, getWidth } from '#common/elements/utils/elementPropertyUtils.ts';
import { isSketch } from '#common/elements/utils/elementTypeUtils.ts';
import { getImageRotation } from '#common/images/imageRotation.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { createNewElement } from '../../actions/elementCreateActions.ts';
import { getLocationNextTo } from '../../actions/elementNeighbourActions.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';
import { replaceUnchanged } from './rebasePaths.ts';

const toSize = ({ width, height }: Partial<Size> = {}) => [width, height];

/** `imageRotation` is how the picture was turned when its editor opened. */
export type FramedTarget = { elementId: string; frame: Size; imageRotation: number };

drawingReplay.current = (element, update, leftChanges) => {
  const [current, target, left] = [element, { content: update.changes }, { content: leftChanges }].map(getDrawing);
  const frame = current ?? target ?? left;
  // Strokes that lie in another frame by now, or on a turned picture, would come to a wrong place.
  const isMoved = [target, left].some((drawing) => drawing && !isEqual(toSize(drawing), toSize(frame)));
  if (!frame || isMoved || (update.imageRotation ?? 0) !== getImageRotation(element)) return [];

  const [paths, leftPaths, targetPaths] = [current, left, target].map((drawing) => readPaths(drawing?.paths));
  const replayed = replaceUnchanged(paths, leftPaths, targetPaths, update.touchedStrokeIds ?? []);
  if (!replayed) return [];
  const drawing = createDrawing(replayed.paths, frame, getDrawingFallbackColor);
  return [{ ...update, changes: { ...update.changes, drawing }, touchedStrokeIds: replayed.ids }];
};

export const saveFramedDrawing =
  (paths: DrawingPaths, { elementId, frame, ...opened }: FramedTarget, touchedStrokeIds: string[]): AppThunk =>
  (dispatch, getState) => {
    const drawn = createDrawing(paths, frame, getDrawingFallbackColor);
    // Somebody may have turned the picture a moment ago, which is what closes its editor.
    const imageRotation = getImageRotation(getElementByIdSelector(getState(), { elementId }));
    const drawing = drawn && turnDrawing(drawn, imageRotation - opened.imageRotation);
    dispatch(updateElement({ id: elementId, changes: { drawing }, touchedStrokeIds, imageRotation }));
  };

/** For strokes that find no room in the element any more: each list gets a sketch beside it, or else an unsorted one. */
export const createSketchesBeside =
  (drawings: DrawingPaths[], { elementId, frame }: FramedTarget, boardId: string): AppThunk =>
  (dispatch, getState) => {
    const element = getElementByIdSelector(getState(), { elementId });
    const width = getWidth(element) ?? SKETCH_DEFAULT_WIDTH;
    const background = isSketch(element) ? getBackground(element) : undefined;
    for (const [index, paths] of drawings.entries()) {
      const beside = element && getLocationNextTo(getState(), element, { x: (index + 1) * (width + 1), y: 0 });
      const location = beside ?? buildListLocation({ listId: boardId });
      const drawing = createDrawing(paths, frame, getDrawingFallbackColor);
      const content = { width, drawing, ...(background && { background }) };
      dispatch(createNewElement({ elementType: ElementType.SKETCH_TYPE, location, content }));
    }
  };
