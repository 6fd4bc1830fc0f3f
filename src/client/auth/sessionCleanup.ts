import { noop } from 'es-toolkit';
import { clearCanvasReturnState } from '../canvas/canvasReturnStateService.ts';
import { clearDrawingLocalStorage } from '../element/drawing/drawingEditor/drawingLocalStorageUtils.ts';
import { clearInboxReturnState } from '../inbox/inboxReturnStateService.ts';
import { endPushSubscription } from '../notifications/push/endPushSubscription.ts';
import { forgetUnlockedLinks } from '../utils/permissions/unlockedLinks.ts';
import { localStorageService } from '../utils/services/localStorage/localStorage.ts';
import { LAST_SAVE_KEY } from '../workspace/clipboard/clipboardConstants.ts';
import { ONBOARDING_PROGRESS_LOCAL_STORAGE_KEY } from '../workspace/onboarding/onboardingProgressService.ts';
import { removeCurrentUserToken } from './authService.ts';

/** Takes away what belongs to the person and not to the device. */
export function forgetSession() {
  localStorageService.removeItem(ONBOARDING_PROGRESS_LOCAL_STORAGE_KEY);
  localStorageService.removeItem(LAST_SAVE_KEY);
  clearDrawingLocalStorage();
  clearCanvasReturnState();
  clearInboxReturnState();
  forgetUnlockedLinks();
  removeCurrentUserToken();
  endPushSubscription().catch(noop);
}
