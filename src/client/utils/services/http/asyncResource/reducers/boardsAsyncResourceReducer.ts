import { compact } from 'es-toolkit';
import type { CurrentBoardIdSetAction } from '#client/currentBoard/currentBoardIdActions.ts';
import { CURRENT_BOARD_ID_SET } from '#client/currentBoard/currentBoardIdConstants.ts';
import { isBoardAccessDeniedError, isLastingBoardFetchError } from '#client/element/board/boardErrorUtils.ts';
import type { ElementAction } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { asyncResourceFetchError, ResourcesFetchedAction } from '../asyncResourceActions.ts';
import {
  AsyncResourceStatus,
  AsyncResourceType,
  RESOURCES_FETCH_ERROR,
  RESOURCES_FETCHED,
} from '../asyncResourceConstants.ts';
import type { AsyncResourceEntities } from '../asyncResourceTypes.ts';
import {
  handleResourceEntityCreation,
  initialEntityState,
  NO_ERROR,
  updateEntities,
} from './asyncResourceEntityReducer.ts';

type FetchErrorAction = ReturnType<typeof asyncResourceFetchError>;

/**
 * A board whose fetch failed is fetched anew once it is entered, or comes back from a deletion. What the store holds of it
 * stays, unless the service has refused the board: a refresh also fails for want of a connection.
 */
function withFreshStart(boards: AsyncResourceEntities, boardId: string | null | undefined) {
  const board = boardId ? boards[boardId] : undefined;
  if (!boardId || !board?.hasError) return boards;
  const isHeld = board.fetched && !isLastingBoardFetchError(board.error);
  return updateEntities(boards, [boardId], () =>
    isHeld ? { ...NO_ERROR, status: AsyncResourceStatus.STALE } : initialEntityState,
  );
}

/** A board whose changes keep arriving is up to date. */
function updateResourceFetchedTime(boards: AsyncResourceEntities, boardId: string | undefined) {
  const board = boardId ? boards[boardId] : undefined;
  if (!board?.fetched || board.fetching) return boards;
  return updateEntities(boards, [board.id], () => ({ fetchedTime: getCurrentTime() }));
}

const handleBoardCreation = (boards: AsyncResourceEntities, id: string) =>
  updateEntities(handleResourceEntityCreation(boards, [id]), [id], () => ({ meta: { createdTime: getCurrentTime() } }));

/** A deleted board counts as failed: its shortcuts stay, and whoever has it open must hear of it without a request. */
function handleBoardDeletion(boards: AsyncResourceEntities, id: string) {
  const error = { id, code: BOARD_ERROR.DELETED, message: 'This board has been deleted.' };
  return updateEntities(boards, [id], () => ({
    status: AsyncResourceStatus.ERRORED,
    fetching: false,
    hasError: true,
    error,
    errorTime: getCurrentTime(),
  }));
}

function handleResourcesFetched(boards: AsyncResourceEntities, { resource, ids, data }: ResourcesFetchedAction) {
  const completeTime = prop<number>('completeTime', data);
  if (resource !== AsyncResourceType.boards || !completeTime) return boards;
  return updateEntities(boards, ids, () => ({ meta: { completeTime } }));
}

/** What a refresh would build on has left the store by now. */
function handleRefusals(boards: AsyncResourceEntities, { resource, errors }: FetchErrorAction) {
  const refused = resource === AsyncResourceType.boards ? errors.filter(isBoardAccessDeniedError) : [];
  return updateEntities(boards, compact(refused.map(({ id }) => id)), () => ({ meta: undefined }));
}

export function boardsAsyncResourceReducer(
  boards: AsyncResourceEntities,
  action: ElementAction | CurrentBoardIdSetAction | ResourcesFetchedAction | FetchErrorAction,
): AsyncResourceEntities {
  switch (action.type) {
    case CURRENT_BOARD_ID_SET:
      return withFreshStart(boards, action.boardId);
    case RESOURCES_FETCHED:
      return handleResourcesFetched(boards, action);
    case RESOURCES_FETCH_ERROR:
      return handleRefusals(boards, action);
    case ELEMENT_CREATE:
    case ELEMENT_SET_TYPE: {
      // Somebody else's new board fills up on a channel that this client has not joined.
      const isNewBoard = action.markAsFetched && !action.remote && isBoard(action.elementType);
      const withBoard = isNewBoard ? handleBoardCreation(boards, action.id) : withFreshStart(boards, action.id);
      return updateResourceFetchedTime(withBoard, action.activity?.boardId);
    }
    case ELEMENT_DELETE:
      return action.remote && isBoard(action.elementType) ? handleBoardDeletion(boards, action.id) : boards;
    case ELEMENT_UPDATE:
      return updateResourceFetchedTime(boards, action.activity?.boardId);
    case ELEMENT_MOVE_MULTI:
      return [action.activity?.sourceBoardId, action.activity?.destinationBoardId].reduce(
        updateResourceFetchedTime,
        boards,
      );
    default:
      return boards;
  }
}
