import { useEffect } from 'react';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { watchLocalStorageItem } from '#client/utils/services/localStorage/localStorage.ts';
import { setDnd3dEffects } from './interfaceSettingsActions.ts';
import { DND_3D_EFFECTS_LOCAL_STORAGE_KEY } from './interfaceSettingsConstants.ts';

/** Takes over what another tab of this device has chosen. */
export function useInterfaceSettingsWatch() {
  const dispatch = useAppDispatch();
  useEffect(
    () =>
      watchLocalStorageItem(DND_3D_EFFECTS_LOCAL_STORAGE_KEY, (stored) =>
        dispatch(setDnd3dEffects(stored !== 'false')),
      ),
    [dispatch],
  );
}
