import { useEffect, useEffectEvent } from 'react';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { updatePlatformDetails } from '../platformActions.ts';
import { getScreenOrientation } from '../platformInitialisationUtils.ts';
import { getPlatformDetailsSelector, selectScreenOrientation } from '../platformSelector.ts';

export function useScreenOrientationListener() {
  const store = useAppStore();
  const { appMode, formFactor } = useAppSelector(getPlatformDetailsSelector);

  const report = useEffectEvent((screenOrientation: string) => {
    if (screenOrientation === selectScreenOrientation(store.getState())) return;
    store.dispatch(updatePlatformDetails({ screenOrientation }));
  });

  useEffect(() => report(getScreenOrientation(formFactor, appMode)), [formFactor, appMode]);

  useEffect(() => {
    // Older Safari has no `orientation`.
    const { orientation } = window.screen;
    const handleChange = () => report(orientation.type);
    orientation?.addEventListener('change', handleChange);
    return () => orientation?.removeEventListener('change', handleChange);
  }, []);
}
