import { useEffect, useState } from 'react';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { navigateAfterSignIn } from '../authActions.ts';

/** Sends on a visitor who arrives signed in, and answers whether it does. One who signs in here is led on by that. */
export function useLeaveIfSignedIn() {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const [hasArrivedSignedIn] = useState(!isGuest);
  const isLeaving = hasArrivedSignedIn && !isGuest;

  useEffect(() => {
    if (isLeaving) dispatch(navigateAfterSignIn());
  }, [dispatch, isLeaving]);

  return isLeaving;
}
