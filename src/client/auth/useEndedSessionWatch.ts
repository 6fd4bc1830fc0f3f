import { useEffect } from 'react';
import { refreshPage } from '../routing/pageLoad.ts';
import { useAppStore } from '../store/storeHooks.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '../user/currentUserSelector.ts';
import { onSessionRefused } from '../utils/services/http/http.ts';
import { USER_LOCAL_STORAGE_TOKEN_KEY } from './authConstants.ts';
import { leaveEndedSession } from './authLogoutActions.ts';
import { getCurrentUserToken } from './authService.ts';
import { simpleDecodeJwt } from './authTokenClientUtils.ts';

const leaveUnlessGuest = (): AppThunk => (dispatch, getState) => {
  if (!getCurrentUserIsGuest(getState())) dispatch(leaveEndedSession());
};

/**
 * Follows the token that all tabs share: otherwise, the former user's page would go on with the requests of the next.
 * A page that waits on the sign-in form goes back to where it was.
 */
const followOtherTab = (): AppThunk => (dispatch, getState) => {
  const token = getCurrentUserToken();
  if (!token) dispatch(leaveUnlessGuest());
  else if (simpleDecodeJwt(token)?._id !== getCurrentUserId(getState())) refreshPage();
};

/** Leads to the sign-in form when a request, or another tab, finds the session ended, and on when a tab signs in. */
export function useEndedSessionWatch() {
  const store = useAppStore();

  useEffect(() => {
    function handleStorage({ key }: StorageEvent) {
      // An event without a key says that all has been cleared.
      if (key === null || key === USER_LOCAL_STORAGE_TOKEN_KEY) store.dispatch(followOtherTab());
    }

    window.addEventListener('storage', handleStorage);
    const stopListening = onSessionRefused(() => store.dispatch(leaveUnlessGuest()));
    return () => {
      window.removeEventListener('storage', handleStorage);
      stopListening();
    };
  }, [store]);
}
