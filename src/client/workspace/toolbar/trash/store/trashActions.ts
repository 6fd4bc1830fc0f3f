import { revealOnBoard } from '#client/canvas/scroll/revealOnBoard.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { elementsPurge, loadElements } from '#client/element/actions/elementLoadActions.ts';
import { restoreElement } from '#client/element/actions/elementRestoreActions.ts';
import { rebaseFetchedElements } from '#client/element/rebaseFetchedElements.ts';
import { getSelectedElementIdSet, getSelectedElements } from '#client/element/selection/selectedElementsSelector.ts';
import { releaseElements, selectOnlyElements } from '#client/element/selection/selectionActions.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { openInbox } from '#client/inbox/inboxActions.ts';
import { navigateToBoard } from '#client/routing/navigationActions.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { extractErrorDetailsForAction } from '#client/utils/errorUtil.ts';
import { asyncResource, ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '#client/utils/services/http/asyncResource/asyncResourceConstants.ts';
import { waitForEditsSaved } from '#client/utils/socket/saveCheck.ts';
import { getGestureTransactionId } from '#client/utils/undoRedo/undoRedoSelector.ts';
import { BOARD_DEFAULT_TITLE } from '#common/boards/boardConstants.ts';
import { commentsLoad } from '#common/comments/commentActions.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { isElementInList, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId, getElementIds, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard, isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import {
  TRASH_CLEAR_COMPLETE,
  TRASH_CLEAR_FAILED,
  TRASH_CLEAR_START,
  TRASH_TABS,
  type TrashTab,
} from '../trashConstants.ts';
import { getAddedDate, getTrashedElements, getTrashListId, getTrashResource } from './trashSelector.ts';
import { emptyTrashService, fetchShortcutTargetsService, fetchTrashService } from './trashService.ts';

const SAVE_TIME_LIMIT = 8 * SECOND;

/** Until its move has been answered, what was restored still lies in the service's trash. */
const requireEditsSaved = (): AppThunk<Promise<void>> => async (dispatch) => {
  if (await dispatch(waitForEditsSaved(SAVE_TIME_LIMIT))) return;
  throw Object.assign(new Error('Some edits have not been saved yet.'), { code: BOARD_ERROR.TIMEOUT });
};

/** A tab's list, or what a query finds of it. */
type TrashList = { tab: TrashTab; query?: string };

/** Always asks: the trash spans boards of whose changes this window does not hear. */
export const fetchTrash =
  ({ tab, query, before }: TrashList & { before?: number }): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    async function fetchPage(_ids: string[], isAbandoned: () => boolean) {
      await dispatch(requireEditsSaved());
      const heldBefore = getElements(getState());
      const page = await fetchTrashService({ before, otherUsers: tab === TRASH_TABS.OTHERS, query });
      if (isAbandoned()) return undefined;

      const { elements, comments, hasMore, hasOlderTrash, earliestTimestamp } = page;
      if (Object.keys(comments).length > 0) dispatch(commentsLoad({ comments }));
      const held = getElements(getState());
      const news = rebaseFetchedElements(elements, heldBefore, held);
      // A board that is closed to this request may be open here by its link.
      dispatch(
        loadElements(news.filter((each) => !isSkeleton(each.elementType) || !held.has(getElementId(each) ?? ''))),
      );

      const marks = { hasMore, hasOlderTrash, earliestTimestamp };
      if (query) return marks;

      // What the page lacks was deleted for good, or its board was closed to the user: it cannot be restored.
      const earliest = (hasMore && earliestTimestamp) || -Infinity;
      const isOfPage = (date: number) => date >= earliest && date < (before ?? Infinity);
      const goneIds = getElementIds(
        getTrashedElements(getState(), tab).filter((element) => isOfPage(getAddedDate(element))),
      ).filter((id) => !elements[id] && heldBefore.get(id) === getElements(getState()).get(id));
      if (goneIds.length > 0) dispatch(elementsPurge(goneIds, []));
      return marks;
    }
    return dispatch(asyncResource(AsyncResourceType.trash, getTrashListId(tab, query), true)(fetchPage));
  };

export const fetchNextPageOfTrash =
  ({ tab, query }: TrashList): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const meta = getTrashResource(getState(), tab, query)?.meta;
    if (meta?.hasMore) await dispatch(fetchTrash({ tab, query, before: meta.earliestTimestamp }));
  };

/** The titles of the boards in the own trash that shortcuts still lead to. */
export const fetchShortcutTargetTitles = (): AppThunk<Promise<string[]>> => async (dispatch) => {
  await dispatch(requireEditsSaved());
  return (await fetchShortcutTargetsService()).map(({ title }) => title || BOARD_DEFAULT_TITLE);
};

/** Answers whether it worked. */
export const emptyTrash = (): AppThunk<Promise<boolean>> => async (dispatch, getState) => {
  const emptiedIds = new Set(getElementIds(getTrashedElements(getState(), TRASH_TABS.PERSONAL)));
  dispatch({ type: TRASH_CLEAR_START });
  try {
    await dispatch(requireEditsSaved());
    await emptyTrashService();
  } catch (error) {
    dispatch({ type: TRASH_CLEAR_FAILED, error: extractErrorDetailsForAction(error) });
    return false;
  }

  const ids = getElementIds(getTrashedElements(getState(), TRASH_TABS.PERSONAL)).filter((id) => emptiedIds.has(id));
  const boardIds = ids.filter((id) => isBoard(getElements(getState()).get(id)));
  dispatch(releaseElements(ids));
  dispatch(elementsPurge(ids, boardIds));
  dispatch({ type: TRASH_CLEAR_COMPLETE });
  // A large trash is emptied little by little: a page that was fetched meanwhile held what has gone since.
  dispatch(fetchTrash({ tab: TRASH_TABS.PERSONAL })).catch(ignoreFetchFailure);
  return true;
};

/** One of several that are selected in the trash stands for all. A column comes before what was trashed out of it. */
function getIdsToRestore(state: RootState, id: string) {
  const selected = getSelectedElementIdSet(state).has(id) ? getSelectedElements(state) : [];
  const trashed = [...selected].filter(isElementInTrashSection).sort((a, b) => getAddedDate(b) - getAddedDate(a));
  return trashed.length > 0 ? getElementIds(trashed) : [id];
}

/** Puts a trashed element back, together with those selected with it, and shows where it is. */
export const restoreFromPanel =
  (id: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const transactionId = getGestureTransactionId(getState());
    const boardIds = new Map<string, string | undefined>();
    for (const each of getIdsToRestore(getState(), id)) {
      boardIds.set(each, await dispatch(restoreElement(each, transactionId)));
    }
    const boardId = boardIds.get(id);
    if (!boardId) return;

    const shownIds = [...boardIds.keys()].filter((each) => boardIds.get(each) === boardId);
    dispatch(selectOnlyElements({ ids: shownIds, transactionId }));
    dispatch(revealOnBoard(boardId, id));
    const isInInbox = (element: MaybeElement) => isElementInList(element) && getParentId(element) === boardId;
    if (shownIds.some((each) => isInInbox(getElements(getState()).get(each)))) dispatch(openInbox(boardId));
    if (boardId !== getCurrentBoardId(getState())) dispatch(navigateToBoard({ boardId, keepSelection: true }));
  };
