import { partition } from 'es-toolkit';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { commentsLoad } from '#common/comments/commentActions.ts';
import { getElementIds, getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard, isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { getGoverningBoards, resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getPermissionHolder } from '../../utils/permissions/permissionsSelector.ts';
import {
  asyncResourceFetchError,
  updateFetchedTimeAsyncResource,
} from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { elementsPurge } from '../actions/elementLoadActions.ts';
import { getAllComments } from '../comment/store/commentsSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getBoardResource } from './boardSelector.ts';
import { boardHierarchiesRemove } from './hierarchy/boardHierarchiesActions.ts';
import { boardSummariesRemove } from './summary/boardSummariesActions.ts';

/** The board and what it holds, also in its trash. A board inside stays that names the user itself. */
function getClosedElements(state: RootState, closedBoardId: string) {
  const elements = getElements(state);
  const holder = getPermissionHolder(state);
  const isInside = (id: string) =>
    getElementIds(getGoverningBoards((key) => elements.get(key), id)).includes(closedBoardId);
  // The held access list may be older than the refusal, and what lies above the board no longer counts.
  const lookup = (id: string) => (id === closedBoardId ? undefined : elements.get(id));
  const closed = elements.filter((_element, id) => isInside(id) && !canRead(resolvePermission(lookup, id, holder)));

  // A clone shows its original wherever that lies.
  const shownIds = new Set(
    elements
      .filter((element, id) => isClone(element) && !closed.has(id))
      .map(getLinkTo)
      .values(),
  );
  return [...closed.filter((_element, id) => !shownIds.has(id)).values()];
}

/** Drops from memory what the user may no longer read: it would still turn up in their trash and searches. */
export const forgetClosedBoard =
  (boardId: string): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    if (!getElements(state).has(boardId)) return;
    const closed = getClosedElements(state, boardId);
    if (closed.length === 0) return;

    const closedIds = new Set(getElementIds(closed));
    const boardIds = getElementIds(closed.filter(isBoard));
    const comments = Object.values(getAllComments(state)).filter(({ threadId }) => closedIds.has(threadId));
    // The fetch states go too: whoever is let in again, or tries, gets an answer of its own. Boards inside count as refused, so
    // that nobody is sent on to them.
    const [dueIds, refusedIds] = partition(
      boardIds.filter((id) => getBoardResource(state, id)),
      (id) => id === boardId,
    );
    const refusals = refusedIds.map((id) => ({ id, code: BOARD_ERROR.ACCESS_DENIED }));
    dispatch(
      createBatchAction({
        actions: [
          elementsPurge([...closedIds], boardIds),
          boardHierarchiesRemove(boardIds),
          boardSummariesRemove(boardIds),
          commentsLoad({ comments: {}, removedIds: comments.map(({ _id }) => _id) }),
          updateFetchedTimeAsyncResource(AsyncResourceType.boards, dueIds, { fetchedTime: 0 }),
          asyncResourceFetchError(AsyncResourceType.boards, refusals, getCurrentTime(), refusedIds),
        ],
      }),
    );
  };
