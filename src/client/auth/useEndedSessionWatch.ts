import { useEffect } from 'react';
import { useAppStore } from '../store/storeHooks.ts';
import { getCurrentUserIsGuest } from '../user/currentUserSelector.ts';
import { onSessionRefused } from '../utils/services/http/http.ts';
import { leaveEndedSession } from './authLogoutActions.ts';

/** Leads to the sign-in form when any request finds the session ended. */
export function useEndedSessionWatch() {
  const store = useAppStore();
  useEffect(
    () =>
      onSessionRefused(() => {
        if (!getCurrentUserIsGuest(store.getState())) store.dispatch(leaveEndedSession());
      }),
    [store],
  );
}
