import { SECOND } from '#common/utils/timeUtil.ts';
import { watchSession } from '../../auth/authService.ts';
import { loadElements } from '../../element/actions/elementLoadActions.ts';
import { getBoardResource } from '../../element/board/boardSelector.ts';
import { fetchBoards } from '../../element/board/boardService.ts';
import { getIsLocalCacheHydrated } from '../../store/localCacheSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { fetchHistory } from '../../user/navigationHistory/navigationHistoryActions.ts';
import { rIC } from '../../utils/rIC.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { localCacheSupported } from './cachedStateStorage.ts';

/** Until then the line belongs to the board that was asked for. */
const QUIET_TIME = 5 * SECOND;

/**
 * A start without a snapshot empties the device of all boards. Those that were viewed last come back unasked, since the
 * next time they are opened there may be no connection.
 */
export const bringRecentBoards = (): AppThunk => (dispatch, getState) => {
  if (!localCacheSupported || getIsLocalCacheHydrated(getState())) return;
  const isSameSession = watchSession();

  async function bring() {
    if (!isSameSession()) return;
    const { history, elements } = await dispatch(fetchHistory());
    if (!isSameSession()) return;
    dispatch(loadElements(elements));
    for (const { elementId } of history) {
      // One after the other: on a weak line, what its user asks for meanwhile comes first.
      if (isSameSession() && !getBoardResource(getState(), elementId))
        await dispatch(fetchBoards({ boardIds: [elementId] }));
    }
  }
  setTimeout(() => rIC(() => void bring().catch(ignoreFetchFailure)), QUIET_TIME);
};
