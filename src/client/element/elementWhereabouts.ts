// The store lacks elements that were deleted, but also those on boards that have not been in view for long, or never
// were. Of a board that the window does not listen to, it holds an old copy.
import { compact, uniq, withTimeout } from 'es-toolkit';
import { getElementId, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import type { AppThunk, RootState } from '../store/storeTypes.ts';
import { isAsyncEntityCached } from '../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { selectIsSocketConnected, selectSocketChannels } from '../utils/socket/socketConnectionSelector.ts';
import { fetchBoardsFromLocalCache } from './board/boardCacheService.ts';
import { getBoardResource } from './board/boardSelector.ts';
import { fetchBoards } from './board/boardService.ts';
import { fetchElements } from './elementService.ts';
import { getElements } from './selectors/elementSelector.ts';
import { getParentBoardId } from './selectors/elementTraversalSelector.ts';

/** A line that answers nothing any more counts as a connection for half a minute. What is at hand need not wait for that. */
const MAX_WAIT = 3 * SECOND;

/** Whether the window hears of every change of the element. */
function isFollowed(state: RootState, id: string) {
  const elements = getElements(state);
  const element = elements.get(id);
  if (!element) return false;
  const parentId = getParentId(element);
  const boardId = getCurrentBoardId(state);
  if (parentId === boardId || id === boardId) return true;
  const homeId = getElementId(getGoverningBoards((each) => elements.get(each), parentId)[0]);
  return homeId === boardId || selectSocketChannels(state).includes(homeId ?? '');
}

/** What lies in a column or a to-do list comes only with its board, and so do the lines that end at an element. */
const fetchWithSurroundings =
  (elementIds: string[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(fetchElements({ elementIds, force: true, loadAncestors: true }));
    const boardIds = uniq(compact(elementIds.map((id) => getParentBoardId(getState(), id))));
    await dispatch(fetchBoards({ boardIds, force: true }));
  };

/**
 * Brings in the elements as they are stored now. Offline, those of the given boards come from the element database.
 * Answers nothing if all are at hand already, else whether they could be found out about: one that is missing then is
 * gone.
 */
export const bringInElements =
  (ids: readonly string[], boardIds: readonly (string | null | undefined)[]): AppThunk<Promise<boolean> | undefined> =>
  (dispatch, getState) => {
    const isCached = (id: string) => isAsyncEntityCached(getBoardResource(getState(), id));
    const isMissing = (id: string) => !getElements(getState()).has(id);
    const cachedIds = ids.some(isMissing) ? uniq(compact(boardIds)).filter(isCached) : [];
    const elementIds = selectIsSocketConnected(getState()) ? ids.filter((id) => !isFollowed(getState(), id)) : [];
    if (cachedIds.length + elementIds.length === 0) return undefined;

    return (async () => {
      await dispatch(fetchBoardsFromLocalCache(cachedIds));
      if (elementIds.length === 0) return !cachedIds.some(isCached);
      const isAllAtHand = () => !ids.some(isMissing);
      const request = dispatch(fetchWithSurroundings(elementIds));
      const answer = isAllAtHand() ? withTimeout(() => request, MAX_WAIT) : request;
      return answer.then(() => true, isAllAtHand);
    })();
  };
