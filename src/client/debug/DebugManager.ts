import { useEffect } from 'react';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { enableDebugTools, setDebugToolbarEnabled } from './debugActions.ts';
import { DebugSettingName } from './debugConstants.ts';
import { isDebugEnabledSelector } from './debugStateSelector.ts';
import { isDebugEnabledExplicitly, isGlobalDebugEnabled } from './debugUtil.ts';

/** Offers `enableDebug()` and `enableDebugToolbar()` in the console, and brings the store in line with the settings. */
export function DebugManager() {
  const dispatch = useAppDispatch();
  const isEnabled = useAppSelector(isDebugEnabledSelector);

  useEffect(() => {
    Object.assign(globalThis, {
      enableDebug: () => void dispatch(enableDebugTools()),
      enableDebugToolbar: () => void dispatch(setDebugToolbarEnabled(true)),
    });
  }, [dispatch]);

  // The settings are applied again after a sign-out, which resets the store.
  useEffect(() => {
    if (isEnabled) console.info('[debug] Quorvine debug tools enabled');
    else if (isDebugEnabledExplicitly(DebugSettingName.TOOLBAR)) dispatch(setDebugToolbarEnabled(true));
    else if (isGlobalDebugEnabled()) dispatch(enableDebugTools());
  }, [dispatch, isEnabled]);

  return null;
}
