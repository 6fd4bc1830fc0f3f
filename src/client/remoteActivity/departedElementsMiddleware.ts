import { compact } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { getUserIdFromAction, isAction } from '#common/actionUtils.ts';
import type { ElementUpdateAction } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_DELETE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import { ELEMENTS_LOAD, ELEMENTS_PURGE } from '#common/elements/elementsConstants.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getCollapsed, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentlyEditingId } from '../element/editing/currentlyEditingSelector.ts';
import { getSelectedElementIds } from '../element/selection/selectedElementsSelector.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import type { AppMiddleware, RootState } from '../store/storeTypes.ts';
import { yieldElements } from './remoteActivityActions.ts';

const LOADS = [ELEMENTS_LOAD, ELEMENTS_PURGE];
/** What lies in a column is on another board once that has become one. */
const DEPARTURES = [...LOADS, ELEMENT_MOVE_MULTI, ELEMENT_MOVE_AND_UPDATE, ELEMENT_DELETE, ELEMENT_SET_TYPE];

const isDeparture = (action: AppAction) =>
  DEPARTURES.includes(action.type) ||
  (isAction<ElementUpdateAction>(action, ELEMENT_UPDATE) && action.updates.some(({ changes }) => changes?.collapsed));

/** The nearest board or folded column around the element. */
export const findBoardOrFold = (state: RootState, id: string) =>
  getBranchElements(getElements(state), id)
    .slice(1)
    .find((element) => isBoard(element) || getCollapsed(element));

/** The board on which the element can be seen. What lies in a trash or in a folded column is on none. */
function findBoardId(state: RootState, id: string) {
  const nearest = findBoardOrFold(state, id);
  return isBoard(nearest) ? getElementId(nearest) : undefined;
}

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
    const mayTakeAway = action.remote ? isDeparture : ({ type }: AppAction) => LOADS.includes(type);
    if (!flattenBatch(action).some(mayTakeAway)) return next(action);

    const held = getBoardIdsOfHeld(getState());
    const result = next(action);
    const departed = held.filter(({ id, boardId }) => boardId && boardId !== findBoardId(getState(), id));
    const departedIds = departed.map(({ id }) => id);
    // A board that is loaded does not say who has changed it.
    const takerId = (action.remote && getUserIdFromAction(action)) || null;
    if (departedIds.length > 0) dispatch(yieldElements(departedIds, takerId));
    return result;
  };
