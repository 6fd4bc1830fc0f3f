import { difference } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { ELEMENTS_DESELECT_ALL, ELEMENTS_DESELECTED, ELEMENTS_SELECTED } from '#common/elements/selectionConstants.ts';
import type { ElementsDeselectedAction, ElementsSelectedAction } from '../../element/selection/selectionActions.ts';

function followSelection(ids: readonly string[], action: AppAction): readonly string[] {
  if (isAction<ElementsSelectedAction>(action, ELEMENTS_SELECTED)) return [...ids, ...action.ids];
  if (isAction<ElementsDeselectedAction>(action, ELEMENTS_DESELECTED)) return difference(ids, action.ids);
  return action.type === ELEMENTS_DESELECT_ALL ? [] : ids;
}

/**
 * Somebody else's selection without what this user has selected at the same moment. The service is about to tell them of that
 * after it, so they give it up: if both did, nobody would have it.
 */
export function withUnansweredSelections(action: AppAction, unanswered: readonly AppAction[]) {
  if (!isAction<ElementsSelectedAction>(action, ELEMENTS_SELECTED)) return action;
  const ownIds = unanswered.flatMap(flattenBatch).reduce(followSelection, []);
  return ownIds.length > 0 ? { ...action, ids: difference(action.ids, ownIds) } : action;
}
