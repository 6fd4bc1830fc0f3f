import { compact } from 'es-toolkit';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { BOARDS_ROUTE, type BoardsQuery } from '#common/api/elementsApi.ts';
import { boardCanvasOrderLoad } from '#common/boards/boardActions.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentBoardIdFromState } from '../../currentBoard/currentBoardIdSelector.ts';
import { getDeviceId } from '../../device/deviceService.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import type { TokenGroupRequest } from '../../utils/permissions/permissionTokenActions.ts';
import { asyncResource, ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { fetchedAsyncResource } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { isAsyncEntityCached } from '../../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { getSavedState } from '../../utils/socket/saveCheck.ts';
import { elementsPurge, loadElements } from '../actions/elementLoadActions.ts';
import { loadFetchedComments } from '../comment/store/commentLoadActions.ts';
import { getAllComments } from '../comment/store/commentsSelector.ts';
import { type MergedAnswer, requestElements } from '../elementRequests.ts';
import { releaseEdgesLostMeanwhile } from '../line/lineConnectionMiddleware.ts';
import { noteLoadedAnswer, rebaseFetchedElements } from '../rebaseFetchedElements.ts';
import { collectRemoteWrites, type Write } from '../remoteWrites.ts';
import { boardVisibleElementGraphSelector, elementGraphDataSelector } from '../selectors/elementGraphSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getBoardResource } from './boardSelector.ts';
import { boardHierarchiesLoadElements, boardHierarchiesRemove } from './hierarchy/boardHierarchiesActions.ts';
import { boardSummariesLoadElements, boardSummariesRemove } from './summary/boardSummariesActions.ts';

type BoardFetchOptions = Omit<BoardsQuery, 'ids' | 'tokens'> &
  Pick<TokenGroupRequest, 'permissionIdsOverride'> & {
    /** Whether to fetch also the boards that are fresh or in flight. */
    force?: boolean;
    /** Whether the user can find the boards. False for others, such as templates. */
    addLoadedBoardSummaries?: boolean;
  };

/** Asking for the changes since this time brings the whole board and, unlike a plain fetch, what has left it. */
const BEGINNING_OF_TIME = 1;

/** The latest request under way for each board. The promises never reject. */
const pendingRequests = new Map<string, Promise<void>>();

const hasEntries = (record: object) => Object.keys(record).length > 0;

const loadAnswer =
  (
    boardIds: string[],
    answer: MergedAnswer,
    before: { atRequest: RootState; saved: RootState; remoteWrites: Write[] },
    addSummaries: boolean,
  ): AppThunk =>
  (dispatch, getState) => {
    const { canvasOrder } = answer;
    const heldAtRequest = getElements(before.atRequest);
    const held = getElements(getState());
    const savedElements = getElements(before.saved);
    const records = rebaseFetchedElements(
      answer.elements,
      savedElements,
      held,
      answer.fetchedTime,
      before.remoteWrites,
    );
    const boards = records.filter((record) => isBoard(record));
    // An element that a redo has brought back is still deleted for the service.
    const removedIds = answer.removedIds.filter(
      (id) => heldAtRequest.has(id) && !answer.elements[id] && held.get(id) === savedElements.get(id),
    );

    const actions = compact([
      removedIds.length > 0 && elementsPurge(removedIds, boardIds),
      removedIds.length > 0 && boardHierarchiesRemove(removedIds),
      removedIds.length > 0 && boardSummariesRemove(removedIds),
      records.length > 0 && loadElements(records),
      boards.length > 0 && boardHierarchiesLoadElements(boards),
      boards.length > 0 && addSummaries && boardSummariesLoadElements(boards),
      loadFetchedComments(answer, getAllComments(before.saved), getAllComments(getState())),
      hasEntries(canvasOrder) && boardCanvasOrderLoad({ canvasOrder }),
    ]);
    if (actions.length > 0) dispatch(createBatchAction({ actions }));
    noteLoadedAnswer(answer.elements, records, getElements(getState()), answer.fetchedTime);
    if (removedIds.length > 0 || records.some(isElementInTrashSection))
      dispatch(releaseEdgesLostMeanwhile(held, boardIds));
  };

/**
 * Whether the store may hold something of the boards, which can have left them since. Of a synced copy it holds the
 * original, though not always what that lies in.
 */
function mayHoldContents(state: RootState, boardIds: string[]) {
  const { boardVisibleElementGraph, elementIdToAncestorBoardIdMap } = elementGraphDataSelector(state);
  const isStray = (id: string) => elementIdToAncestorBoardIdMap[id] === null && !isBoard(getElements(state).get(id));
  return (
    boardIds.some((id) => boardVisibleElementGraph[id]) || Object.keys(elementIdToAncestorBoardIdMap).some(isStray)
  );
}

/** Marks the boards on the fetched ones, which came with their contents. They open without a wait. */
const markNextBoardsAsFetched =
  (boardIds: string[], { elements, expiry, fetchedTime }: MergedAnswer): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const graph = boardVisibleElementGraphSelector(state);
    const shownIds = boardIds
      .flatMap((id) => graph[id] ?? [])
      .map((id) => getLinkedElementId(getElements(state).get(id)));
    const nextIds = compact(shownIds).filter(
      (id) => isBoard(elements[id]) && (getBoardResource(state, id)?.hasError ?? true),
    );
    if (nextIds.length > 0) dispatch(fetchedAsyncResource(AsyncResourceType.boards, nextIds, { expiry, fetchedTime }));
  };

function trackRequest(boardIds: string[], request: Promise<void>) {
  const settled = request.catch(ignoreFetchFailure).then(() => {
    for (const id of boardIds) if (pendingRequests.get(id) === settled) pendingRequests.delete(id);
  });
  for (const id of boardIds) pendingRequests.set(id, settled);
}

/** Loads boards with their contents. A refused board does not reject: its error stands in its fetch state. */
export const fetchBoards =
  ({
    boardIds,
    force,
    permissionIdsOverride,
    addLoadedBoardSummaries = true,
    ...query
  }: BoardFetchOptions & { boardIds: readonly string[] }): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    let requestedIds: string[] = [];

    async function fetchDueBoards(dueIds: string[], isAbandoned: () => boolean) {
      requestedIds = dueIds;
      const state = getState();
      const savedState = getSavedState(getState);
      const afterTimestamp = query.afterTimestamp ?? (mayHoldContents(state, dueIds) ? BEGINNING_OF_TIME : undefined);
      const leavesNoGap = dueIds.every(
        (id) => (afterTimestamp ?? 0) <= (getBoardResource(state, id)?.meta?.completeTime ?? BEGINNING_OF_TIME),
      );

      const { answer, writes: remoteWrites } = await collectRemoteWrites(
        getState,
        dispatch(
          requestElements(BOARDS_ROUTE, { elementIds: dueIds, permissionIdsOverride }, { ...query, afterTimestamp }),
        ),
      );
      if (isAbandoned()) return undefined;

      dispatch(
        loadAnswer(dueIds, answer, { atRequest: state, saved: savedState, remoteWrites }, addLoadedBoardSummaries),
      );
      if (query.loadNextBoards) dispatch(markNextBoardsAsFetched(dueIds, answer));

      // The next refresh builds on this time, and asks only for the changes on the boards that stand on this one, too.
      const { errors, expiry, fetchedTime } = answer;
      const isComplete = leavesNoGap && query.loadNextBoards;
      return { asyncResource: { errors, expiry }, completeTime: isComplete ? fetchedTime : undefined };
    }

    const request = dispatch(asyncResource(AsyncResourceType.boards, boardIds, force)(fetchDueBoards));
    trackRequest(requestedIds, request);
    return request;
  };

/** Fetches the board in view, with the contents of those on it, whose tiles show counts. A guest's view is counted. */
export const fetchBoard =
  ({ boardId, ...options }: BoardFetchOptions & { boardId: string }): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    const isInView = boardId === getCurrentBoardIdFromState(getState());
    const deviceId = getCurrentUserIsGuest(getState()) ? getDeviceId() : undefined;
    return dispatch(
      fetchBoards({ boardIds: [boardId], ...(isInView && { loadNextBoards: true, deviceId }), ...options }),
    );
  };

type RefreshOptions = Pick<BoardsQuery, 'loadAncestors' | 'afterTimestamp'> & {
  boardId: string;
  beforeRefresh?: () => void;
  /** Called after the refresh, and also after a failure. */
  afterRefresh?: () => void;
};

type ChangesQuery = Omit<RefreshOptions, 'beforeRefresh' | 'afterRefresh'>;

const fetchChanges =
  ({ boardId, loadAncestors, afterTimestamp }: ChangesQuery): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const board = getBoardResource(getState(), boardId);
    // A board in the cache is not fetched: that would call off its reading, which is followed by a refresh of its own.
    if (isAsyncEntityCached(board)) return;

    const since = board?.fetched ? afterTimestamp || board.meta?.completeTime : undefined;
    // Without the device id, a refresh is not counted as another view.
    await dispatch(fetchBoard({ boardId, loadAncestors, force: true, afterTimestamp: since, deviceId: undefined }));
  };

/** The refreshes whose request has not left yet. Only these are shared: one under way may miss the latest change. */
const queuedRefreshes = new Map<string, { query: ChangesQuery; done: Promise<void> }>();

const queueRefresh =
  (query: ChangesQuery): AppThunk<Promise<void>> =>
  (dispatch) => {
    const key = `${query.boardId} ${query.afterTimestamp}`;
    const queued = queuedRefreshes.get(key);
    if (queued) {
      queued.query.loadAncestors ||= query.loadAncestors;
      return queued.done;
    }

    // A refresh waits for the fetch that a start begins at the same time: else the whole board would be loaded twice.
    const done = Promise.resolve(pendingRequests.get(query.boardId)).then(() => {
      queuedRefreshes.delete(key);
      return dispatch(fetchChanges(query));
    });
    queuedRefreshes.set(key, { query, done });
    return done;
  };

/** Fetches what has changed on a board: after `afterTimestamp`, else since the service last answered for it. */
export const refreshBoard =
  ({ beforeRefresh, afterRefresh, ...query }: RefreshOptions): AppThunk<Promise<void>> =>
  async (dispatch) => {
    beforeRefresh?.();
    try {
      await dispatch(queueRefresh(query));
    } finally {
      afterRefresh?.();
    }
  };
