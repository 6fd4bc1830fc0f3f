import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { getUserIdFromAction } from '#common/actionUtils.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { editingComplete } from '../element/editing/currentlyEditingActions.ts';
import { isCurrentlyEditing } from '../element/editing/currentlyEditingSelector.ts';
import { getSelectedElementsCount } from '../element/selection/selectedElementsSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { getEditedElementIds } from '../utils/socket/editedElementIds.ts';

/** In milliseconds. Somebody who deletes a column so soon after a drop may not have seen what came into it. */
const DROP_TIME = 5 * SECOND;

/** What a window moves by itself, as when a column grows, is nobody's drop. */
const getMovedIds = (action: AppAction) =>
  flattenBatch(action)
    .filter(({ type, silent }) => type === ELEMENT_MOVE_MULTI && !silent)
    .flatMap(getEditedElementIds);

/**
 * Tells whoever has just put something into a column that somebody else has deleted it: nothing is selected by a drop, so
 * it would be gone without a word. Whoever has turned to something else meanwhile goes on with that.
 */
export const trashedDropMiddleware: AppMiddleware = ({ dispatch, getState }) => {
  let droppedId: string | undefined;
  let dropTime = 0;

  const isTrashed = () => isElementInTrash(getElements(getState()), droppedId);

  return (next) => (action) => {
    const [movedId] = getMovedIds(action);
    if (!movedId) return next(action);
    if (!action.remote) {
      [droppedId, dropTime] = [movedId, performance.now()];
      return next(action);
    }

    const isNew = droppedId && performance.now() - dropTime < DROP_TIME && !isTrashed();
    const result = next(action);
    const isFree = !isCurrentlyEditing(getState()) && getSelectedElementsCount(getState()) === 0;
    if (droppedId && isNew && isFree && isTrashed())
      dispatch(editingComplete(droppedId, getUserIdFromAction(action) ?? null));
    return result;
  };
};
