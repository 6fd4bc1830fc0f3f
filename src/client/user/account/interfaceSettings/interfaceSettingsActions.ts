import type { AppThunk } from '#client/store/storeTypes.ts';
import { trySetLocalStorageItem } from '#client/utils/services/localStorage/localStorage.ts';
import { DND_3D_EFFECTS_LOCAL_STORAGE_KEY, DND_3D_EFFECTS_SET } from './interfaceSettingsConstants.ts';

export type InterfaceSettingsAction = { type: typeof DND_3D_EFFECTS_SET; enabled: boolean };

export const setDnd3dEffects =
  (enabled: boolean): AppThunk =>
  (dispatch) => {
    trySetLocalStorageItem(DND_3D_EFFECTS_LOCAL_STORAGE_KEY, String(enabled));
    dispatch({ type: DND_3D_EFFECTS_SET, enabled } satisfies InterfaceSettingsAction);
  };
