import { clearCanvasReturnState } from '../canvas/canvasReturnStateService.ts';
import { clearInboxReturnState } from '../inbox/inboxReturnStateService.ts';
import { forgetUnlockedLinks } from '../utils/permissions/unlockedLinks.ts';
import { localStorageService } from '../utils/services/localStorage/localStorage.ts';
import { ONBOARDING_PROGRESS_LOCAL_STORAGE_KEY } from '../workspace/onboarding/onboardingProgressService.ts';
import { removeCurrentUserToken } from './authService.ts';

/** What belongs to the person and not to the device. */
const PERSONAL_LOCAL_STORAGE_KEYS = [
  ONBOARDING_PROGRESS_LOCAL_STORAGE_KEY,
  'quorvine.drawing.stroke-size',
  'quorvine.drawing.color',
];

export function forgetSession() {
  for (const key of PERSONAL_LOCAL_STORAGE_KEYS) localStorageService.removeItem(key);
  clearCanvasReturnState();
  clearInboxReturnState();
  forgetUnlockedLinks();
  removeCurrentUserToken();
}
