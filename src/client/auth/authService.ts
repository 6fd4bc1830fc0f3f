import { getDesktopIntegration } from '../platform/environment.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import { isInIFrame } from '../platform/platformAppTypeUtils.ts';
import { localStorageService, trySetLocalStorageItem } from '../utils/services/localStorage/localStorage.ts';
import { USER_LOCAL_STORAGE_TOKEN_KEY } from './authConstants.ts';

// Keeps the session token, in local storage where there is one.

/** The token where storage keeps nothing: in the shell, and in a page that is denied storage. */
let unstoredToken: string | null = null;

/** A board in a frame is seen as by a guest: the page around it could have its user press buttons unawares. */
const getStoredToken = () => (isInIFrame() ? null : localStorageService.getItem(USER_LOCAL_STORAGE_TOKEN_KEY));

export const getCurrentUserToken = (): string | null => unstoredToken ?? getStoredToken();

export function setCurrentUserToken(token: string) {
  trySetLocalStorageItem(USER_LOCAL_STORAGE_TOKEN_KEY, token);
  unstoredToken = getStoredToken() === token ? null : token;
  getDesktopIntegration()?.setQvToken(token);
  void getNativePlugin('QVToken')?.setQvToken({ token });
}

export function removeCurrentUserToken() {
  localStorageService.removeItem(USER_LOCAL_STORAGE_TOKEN_KEY);
  unstoredToken = null;
  getDesktopIntegration()?.setQvToken();
  void getNativePlugin('QVToken')?.removeQvToken();
}

/** Answers a test for later: what arrives after a sign-out must not bring the former user's data back. */
export function watchSession() {
  const token = getCurrentUserToken();
  return () => getCurrentUserToken() === token;
}
