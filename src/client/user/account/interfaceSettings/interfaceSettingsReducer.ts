import { Map as ImMap, type MapOf } from 'immutable';
import { prefersReducedMotion } from '#client/platform/platformBrowserUtils.ts';
import { localStorageService } from '#client/utils/services/localStorage/localStorage.ts';
import type { InterfaceSettingsAction } from './interfaceSettingsActions.ts';
import { DND_3D_EFFECTS_LOCAL_STORAGE_KEY, DND_3D_EFFECTS_SET } from './interfaceSettingsConstants.ts';

/** Settings that belong to the device, not to the account. */
type InterfaceSettingsState = MapOf<{ enableDnd3dEffects: boolean }>;

function retrieveDnd3dEffects() {
  const stored = localStorageService.getItem(DND_3D_EFFECTS_LOCAL_STORAGE_KEY);
  return stored === null ? !prefersReducedMotion() : stored !== 'false';
}

export const interfaceSettingsReducer = (
  state: InterfaceSettingsState = ImMap({ enableDnd3dEffects: retrieveDnd3dEffects() }),
  action: InterfaceSettingsAction,
): InterfaceSettingsState =>
  action.type === DND_3D_EFFECTS_SET ? state.set('enableDnd3dEffects', action.enabled) : state;
