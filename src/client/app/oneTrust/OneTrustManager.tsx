import { useEffect } from 'react';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { setOneTrustStatus } from './oneTrustActions.ts';
import { getOneTrustStatus } from './oneTrustSelectors.ts';
import { useOneTrustLoader } from './useOneTrustLoader.ts';

export function OneTrustManager() {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const userId = useAppSelector(getCurrentUserId);
  const storedStatus = useAppSelector(getOneTrustStatus);
  const status = useOneTrustLoader({ isGuest, userId });

  // Also after a sign-out, which resets the store while the script stays.
  useEffect(() => {
    if (storedStatus !== status) dispatch(setOneTrustStatus(status));
  }, [dispatch, status, storedStatus]);

  return null;
}
