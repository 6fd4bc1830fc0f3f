import { SECOND } from '#common/utils/timeUtil.ts';
import { watchSession } from '../../auth/authService.ts';
import { getIsLocalCacheHydrated } from '../../store/localCacheSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { fetchNavigationHistory } from '../../user/navigationHistory/navigationHistoryActions.ts';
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
  const fetch = () => isSameSession() && dispatch(fetchNavigationHistory()).catch(ignoreFetchFailure);
  setTimeout(() => rIC(() => void fetch()), QUIET_TIME);
};
