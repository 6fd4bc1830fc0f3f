import { clearCanvasReturnState } from '../canvas/canvasReturnStateService.ts';
import { getPageWindow } from '../platform/environment.ts';
import { localStorageService } from '../utils/services/localStorage/localStorage.ts';
import { removeCurrentUserToken } from './authService.ts';

/** What belongs to the person and not to the device. */
const PERSONAL_LOCAL_STORAGE_KEYS = [
  'quorvine.onboarding.progress',
  'quorvine.drawing.stroke-size',
  'quorvine.drawing.color',
];
const INBOX_RETURN_STATE_KEY = 'quorvine.returnState.inbox';

function removeSessionStorageItem(key: string) {
  try {
    getPageWindow()?.sessionStorage.removeItem(key);
  } catch {
    // A page that is denied storage throws on reaching for it, and has stored nothing.
  }
}

export function forgetSession() {
  for (const key of PERSONAL_LOCAL_STORAGE_KEYS) localStorageService.removeItem(key);
  clearCanvasReturnState();
  removeSessionStorageItem(INBOX_RETURN_STATE_KEY);
  removeCurrentUserToken();
}
