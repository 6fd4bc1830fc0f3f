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

/** All tabs share one token. Without this, the former user's page would go on with the requests of the next. */
const followOtherTab = (): AppThunk => (dispatch, getState) => {
  const token = getCurrentUserToken();
  if (!token) dispatch(leaveEndedSession());
  else if (simpleDecodeJwt(token)?._id !== getCurrentUserId(getState())) refreshPage();
};

/** Leads to the sign-in form when a request, or another tab, finds the session ended. */
export function useEndedSessionWatch() {
  const store = useAppStore();

  useEffect(() => {
    const whenSignedIn = (follow: () => AppThunk) => () => {
      if (!getCurrentUserIsGuest(store.getState())) store.dispatch(follow());
    };
    const handleTokenChange = whenSignedIn(followOtherTab);

    function handleStorage({ key }: StorageEvent) {
      // Without a key, all has been cleared.
      if (key === null || key === USER_LOCAL_STORAGE_TOKEN_KEY) handleTokenChange();
    }

    window.addEventListener('storage', handleStorage);
    const stopListening = onSessionRefused(whenSignedIn(leaveEndedSession));
    return () => {
      window.removeEventListener('storage', handleStorage);
      stopListening();
    };
  }, [store]);
}
