import { difference, uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { getUserIdFromAction, isAction } from '#common/actionUtils.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import { ELEMENTS_FORCE_REMOTE_DESELECT, ELEMENTS_SELECTED } from '#common/elements/selectionConstants.ts';
import type { ElementsSelectedAction, ForceRemoteDeselectAction } from '../element/selection/selectionActions.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import { getEditedElementIds } from '../utils/socket/editedElementIds.ts';
import {
  ensureElementsPresent,
  fetchChildrenOfArrivals,
  isOnHeardBoard,
  isTakeable,
  yieldElements,
} from './remoteActivityActions.ts';

const getIdsEditedBy = (actions: AppAction[], ...types: string[]) =>
  actions.filter(({ type }) => types.includes(type)).flatMap(getEditedElementIds);

/** The elements that the actions take for granted: they say what has changed, but do not bring the record. */
const getNeededIds = (actions: AppAction[]) =>
  difference(
    uniq(getIdsEditedBy(actions, ELEMENT_MOVE_MULTI, ELEMENT_UPDATE, ELEMENT_MOVE_AND_UPDATE)),
    getIdsEditedBy(actions, ELEMENT_CREATE),
  );

const getTakenIds = (action: AppAction) =>
  isAction<ElementsSelectedAction | ForceRemoteDeselectAction>(
    action,
    ELEMENTS_SELECTED,
    ELEMENTS_FORCE_REMOTE_DESELECT,
  )
    ? action.ids
    : [];

/** Before another client's action is applied: fetches the elements that it needs, and gives up those that it takes. */
export const remoteActivityMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    if (!action.remote) return next(action);

    const members = flattenBatch(action);
    const movedIds = getIdsEditedBy(members, ELEMENT_MOVE_MULTI, ELEMENT_MOVE_AND_UPDATE);
    const arrivingIds = movedIds.filter((id) => !isOnHeardBoard(getState(), id));
    dispatch(ensureElementsPresent(getNeededIds(members), arrivingIds))
      .then(() => dispatch(fetchChildrenOfArrivals(arrivingIds)))
      .catch(ignoreFetchFailure);
    const takenIds = members.flatMap(getTakenIds).filter((id) => isTakeable(getState(), id));
    const takerId = getUserIdFromAction(action) ?? null;
    // Whoever takes an element over first has it let go, and nobody clicks in two windows at once.
    const isCrossing =
      members.some(({ type }) => type === ELEMENTS_SELECTED) && takerId !== getCurrentUserId(getState());
    dispatch(yieldElements(takenIds, takerId, isCrossing));
    return next(action);
  };
