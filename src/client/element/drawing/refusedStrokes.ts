import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import type {
  ElementCreateAction,
  ElementMoveAndUpdateAction,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_MOVE_AND_UPDATE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { isAnnotation, isSketch } from '#common/elements/utils/elementTypeUtils.ts';

export type StrokesAction = ElementCreateAction | ElementMoveAndUpdateAction | ElementUpdateAction;

/** It is made before anything is drawn in it. Without it, the strokes would have no place. */
export const isNewSketch = (action: AppAction): action is ElementCreateAction =>
  isAction<ElementCreateAction>(action, ELEMENT_CREATE) && isSketch(action);

function hasStrokes(action: AppAction): action is StrokesAction {
  if (isNewSketch(action)) return true;
  if (isAction<ElementCreateAction>(action, ELEMENT_CREATE)) return isAnnotation(action) && !!getDrawing(action);
  const [update] = isAction<ElementUpdateAction>(action, ELEMENT_UPDATE) ? action.updates : [];
  const edit = isAction<ElementMoveAndUpdateAction>(action, ELEMENT_MOVE_AND_UPDATE) ? action : update;
  return !!edit?.touchedStrokeIds?.length && !!getDrawing({ content: edit.changes });
}

/** The parts of an edit that are an editor's strokes. Such an editor saves one element at a time. */
export const getStrokesActions = (action: AppAction) => flattenBatch(action).filter(hasStrokes);
