import type {
  ElementAction,
  ElementDiffUpdateAction,
  ElementMove,
  ElementUpdate,
} from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CREATE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import type { ImQVElementMap } from '#common/elements/elementModel.ts';
import { changesSharedContent } from '#common/elements/utils/elementCopyUtils.ts';
import { isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import { getHasClones, getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import type { AppDispatch, AppMiddleware } from '../../store/storeTypes.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { fetchCloneInstances } from './cloneInstancesActions.ts';
import { hasOtherInstances } from './cloneSelector.ts';

// The delay in milliseconds: the change has to reach the service before it counts.
const RECOUNT_DELAY_AFTER_TRASH = 150;
const RECOUNT_DELAY_AFTER_CLONING = 200;

/** A change is never split: with one shared key in it, all of it goes to the original. */
function processElementUpdate<Entry extends ElementUpdate | ElementDiffUpdateAction>(
  elements: ImQVElementMap,
  entry: Entry,
): Entry {
  const element = elements.get(entry.id);
  const originalId = isClone(element) && getLinkTo(element);
  if (originalId && (changesSharedContent(entry.changes) || 'tableEdit' in entry))
    return { ...entry, id: originalId, isCloneUpdate: true, cloneId: entry.id, recalculateChannels: true };
  return getHasClones(element) ? { ...entry, recalculateChannels: true } : entry;
}

function recountLater(dispatch: AppDispatch, elementId: string, checkCloneProps: boolean, delay: number) {
  setTimeout(() => dispatch(fetchCloneInstances({ elementId, checkCloneProps })).catch(ignoreFetchFailure), delay);
}

const entersOrLeavesTrash = ({ from, location }: ElementMove) => isLocationInTrash(from) || isLocationInTrash(location);

/**
 * Readdresses a change of what a clone shares to its original, and keeps the counts of instances fresh.
 * A batch passes as it is, so whoever may be updating a clone dispatches that update singly. Undo and redo may batch:
 * they replay what was recorded behind this step.
 */
export const cloneActionMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (appAction) => {
    if (appAction.remote) return next(appAction);

    const action = appAction as ElementAction;
    const elements = getElements(getState());

    switch (action.type) {
      case ELEMENT_UPDATE: {
        const updates = action.updates.map((update) => processElementUpdate(elements, update));
        return next({ ...action, updates, recalculateChannels: false });
      }
      case ELEMENT_DIFF_UPDATE:
        return next(processElementUpdate(elements, { ...action, recalculateChannels: false }));
      case ELEMENT_MOVE_MULTI:
        for (const { id } of action.moves.filter(entersOrLeavesTrash)) {
          if (hasOtherInstances(elements.get(id))) recountLater(dispatch, id, true, RECOUNT_DELAY_AFTER_TRASH);
        }
        break;
      case ELEMENT_CREATE:
        if (isClone(action.elementType)) recountLater(dispatch, action.id, false, RECOUNT_DELAY_AFTER_CLONING);
        break;
      case ELEMENT_CONVERT_TO_CLONE:
        recountLater(dispatch, action.id, false, RECOUNT_DELAY_AFTER_CLONING);
        break;
    }
    return next(action);
  };
