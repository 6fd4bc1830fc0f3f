import { isOwnLogoutAction } from '#client/auth/authUtils.ts';
import type { AppMiddleware } from '#client/store/storeTypes.ts';
import { toggleSpellCheck } from '#common/electron/electronActions.ts';
import type { HostSettings } from '../host/hostTypes.ts';

const SETTINGS_KEY = 'spellCheckStatus';

export const readSpellCheckStatus = (settings: HostSettings) => settings.get(SETTINGS_KEY) !== false;

export const storeSpellCheckStatus = (settings: HostSettings, status: boolean) => settings.set(SETTINGS_KEY, status);

/** A sign-out and the menu's reload reset the store, but the menu's tick stays as it was. */
export const spellCheckMiddleware =
  (settings: HostSettings): AppMiddleware =>
  ({ dispatch }) =>
  (next) =>
  (action) => {
    const result = next(action);
    if (isOwnLogoutAction(action)) dispatch(toggleSpellCheck(readSpellCheckStatus(settings)));
    return result;
  };
