import { useEffect } from 'react';
import { useAppDispatch } from '../store/storeHooks.ts';
import { navigateToRootWorkspace } from './navigationActions.ts';

/** An address that names nothing leads home. */
export function UnknownRoute() {
  const dispatch = useAppDispatch();
  useEffect(() => {
    dispatch(navigateToRootWorkspace(true));
  }, [dispatch]);
  return null;
}
