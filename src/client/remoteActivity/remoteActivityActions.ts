import { compact, partition, uniq } from 'es-toolkit';
import { getElementId, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCommentThread, isListContainer, isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { getTaskListAncestorId } from '#common/taskLists/taskListUtils.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { areBoardContentsHeld } from '../element/board/boardSelector.ts';
import { refreshBoard } from '../element/board/boardService.ts';
import { editingComplete } from '../element/editing/currentlyEditingActions.ts';
import { getCurrentlyEditingId } from '../element/editing/currentlyEditingSelector.ts';
import { fetchElements } from '../element/elementService.ts';
import { handleSingleSelectElement } from '../element/selection/elementSelectionActions.ts';
import {
  getSelectedElementIds,
  getSingleSelectedElementId,
  isSelectionOffered,
} from '../element/selection/selectedElementsSelector.ts';
import { forceRemoteDeselect, releaseElements, repeatSelection } from '../element/selection/selectionActions.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { getLocalCacheHydrationTimestamp } from '../store/localCacheSelector.ts';
import type { AppThunk, RootState } from '../store/storeTypes.ts';
import { getElementPermissions } from '../utils/permissions/permissionsSelector.ts';
import { AsyncResourceType } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import {
  getAsyncResourceEntityState,
  getIsAsyncResourceEntityFetching,
} from '../utils/services/http/asyncResource/asyncResourceSelector.ts';
import { shouldFetchAsyncResource } from '../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { selectSocketChannels } from '../utils/socket/socketConnectionSelector.ts';
import { getRemoteHolderId } from './remoteSelectedElementsSelector.ts';

function isMissing(state: RootState, id: string) {
  const element = getElements(state).get(id);
  return !getElementId(element) || isSkeleton(element);
}

function getBoardIdOf(state: RootState, id: string) {
  const elements = getElements(state);
  const [board] = getGoverningBoards((each) => elements.get(each), getParentId(elements.get(id)));
  return getElementId(board);
}

/** Whether this window has the element's board, and hears of all that happens there. */
export function isOnHeardBoard(state: RootState, id: string) {
  const boardId = getBoardIdOf(state, id);
  return !!boardId && areBoardContentsHeld(state, boardId) && selectSocketChannels(state).includes(boardId);
}

/** An element that came with its board has no fetch state of its own, and is as fresh as the board. */
function isStale(state: RootState, id: string) {
  const hydrationTime = getLocalCacheHydrationTimestamp(state);
  const isDue = (kind: AsyncResourceType, entityId?: string) =>
    shouldFetchAsyncResource(getAsyncResourceEntityState(state, kind, entityId), hydrationTime);

  return isDue(AsyncResourceType.elements, id) && isDue(AsyncResourceType.boards, getBoardIdOf(state, id));
}

/**
 * Fetches those of the elements that the store lacks, or holds in a copy that may be out of date. That goes for all that
 * arrive from where this window hears nothing.
 */
export const ensureElementsPresent =
  (ids: readonly string[], arrivingIds: readonly string[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const state = getState();
    const arriving = new Set(arrivingIds);
    const elementIds = ids.filter((id) => arriving.has(id) || isMissing(state, id) || isStale(state, id));
    if (elementIds.length === 0) return;

    // Elements that an earlier request is fetching will come as they were before this change, and an answer never
    // replaces a record that was loaded while it was under way. So they are asked for once more when they are there.
    const overtakenIds = elementIds.filter(
      (id) => isMissing(state, id) && getIsAsyncResourceEntityFetching(state, AsyncResourceType.elements, id),
    );
    await dispatch(fetchElements({ elementIds, force: true }));
    if (overtakenIds.length > 0) await dispatch(fetchElements({ elementIds: overtakenIds, force: true }));
  };

/** The children of a column or a to-do list move with it unannounced. The changes of its new board include them. */
export const fetchChildrenOfArrivals =
  (ids: readonly string[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const state = getState();
    const parentIds = ids.filter((id) => isListContainer(getElements(state).get(id)) && isOnHeardBoard(state, id));
    const boardIds = uniq(compact(parentIds.map((id) => getBoardIdOf(state, id))));
    await Promise.all(boardIds.map((boardId) => dispatch(refreshBoard({ boardId }))));
  };

/** A thread is not given up: several people can write in it at once. */
export const isTakeable = (state: RootState, id: string) => !isCommentThread(getElements(state).get(id));

/** The element among those given in which this user is writing. The to-dos of a list are edited as parts of it. */
function findEditedId(state: RootState, ids: readonly string[]) {
  const editedId = getCurrentlyEditingId(state);
  const listId = editedId && getTaskListAncestorId(getElements(state), editedId);
  return ids.find((id) => id === editedId || id === listId);
}

/**
 * Gives up what another client takes. What was written is saved, and the next keys do nothing: see `EditTakenToast`. With
 * `isCrossing`, both have clicked at the same moment, and the keys of whoever loses may yet be about to begin a text.
 */
export const yieldElements =
  (ids: readonly string[], takerId: string | null, isCrossing = false): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    // The tile of the current board stands on another one. Here, only its title is edited.
    const takenIds = ids.filter((id) => id !== getCurrentBoardId(state));
    const selectedId = isCrossing && !isSelectionOffered(state) ? getSingleSelectedElementId(state) : undefined;
    const isInHand = (id: string) => id === selectedId && canWrite(getElementPermissions(state, { elementId: id }));
    const inHandId = findEditedId(state, takenIds) ?? takenIds.find(isInHand);
    if (inHandId) dispatch(editingComplete(inHandId, takerId));
    dispatch(releaseElements(takenIds));
  };

/** Takes an element out of the hands of whoever has it selected, and selects it. */
export const takeOverElement =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const holderId = getRemoteHolderId(getState(), id);
    if (holderId) dispatch(forceRemoteDeselect(holderId, [id]));
    dispatch(handleSingleSelectElement(id));
  };

/**
 * After a new connection: tells the others of this user's selection again, less what they have taken meanwhile. After a
 * long outage only what was held before it: this user may be writing in the rest in another window.
 */
export const reclaimSelection =
  (heldBefore?: ReadonlySet<string>): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const [takenIds, freeIds] = partition(
      getSelectedElementIds(state).toArray(),
      (id) => !!getRemoteHolderId(state, id) && isTakeable(state, id),
    );
    const ids = freeIds.filter((id) => !heldBefore || heldBefore.has(id));
    for (const id of takenIds) dispatch(yieldElements([id], getRemoteHolderId(state, id) ?? null));
    if (ids.length > 0) dispatch(repeatSelection(ids));
  };
