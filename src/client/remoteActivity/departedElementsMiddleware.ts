import { compact } from 'es-toolkit';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { getUserIdFromAction } from '#common/actionUtils.ts';
import { ELEMENT_DELETE, ELEMENT_MOVE_AND_UPDATE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { ELEMENTS_LOAD, ELEMENTS_PURGE } from '#common/elements/elementsConstants.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentlyEditingId } from '../element/editing/currentlyEditingSelector.ts';
import { getSelectedElementIds } from '../element/selection/selectedElementsSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import type { AppMiddleware, RootState } from '../store/storeTypes.ts';
import { yieldElements } from './remoteActivityActions.ts';

const LOADS = [ELEMENTS_LOAD, ELEMENTS_PURGE];
const DEPARTURES = [...LOADS, ELEMENT_MOVE_MULTI, ELEMENT_MOVE_AND_UPDATE, ELEMENT_DELETE];

/** What lies in a trash is on no board here. */
const findBoardId = (state: RootState, id: string) =>
  getElementId(getBranchElements(getElements(state), id).slice(1).find(isBoard));

function getBoardIdsOfHeld(state: RootState) {
  const heldIds = compact([...getSelectedElementIds(state), getCurrentlyEditingId(state)]);
  return heldIds.map((id) => ({ id, boardId: findBoardId(state, id) }));
}

/**
 * Gives up what others have taken from the board on which it is selected or edited here, also while this window was
 * offline. Left in hand, it would be out of sight, and the next key would act on it.
 */
export const departedElementsMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const types = action.remote ? DEPARTURES : LOADS;
    if (!flattenBatch(action).some(({ type }) => types.includes(type))) return next(action);

    const held = getBoardIdsOfHeld(getState());
    const result = next(action);
    const departed = held.filter(({ id, boardId }) => boardId && boardId !== findBoardId(getState(), id));
    const departedIds = departed.map(({ id }) => id);
    // A board that is loaded does not say who has changed it.
    const takerId = (action.remote && getUserIdFromAction(action)) || null;
    if (departedIds.length > 0) dispatch(yieldElements(departedIds, takerId));
    return result;
  };
