import { localStorageService, trySetLocalStorageItem } from '#client/utils/services/localStorage/localStorage.ts';
import {
  PUSH_NOTIFICATION_SUGGESTED_KEY,
  PUSH_NOTIFICATION_SUGGESTION_PERMANENTLY_DISMISSED_KEY,
} from './pushSuggestionConstants.ts';

// Notes in this browser's local storage whether notifications have been suggested or declined.

const getIsSet = (key: string) => Boolean(localStorageService.getItem(key));
const set = (key: string) => trySetLocalStorageItem(key, 'true');

export const getHasPushBeenSuggested = () => getIsSet(PUSH_NOTIFICATION_SUGGESTED_KEY);
export const setPushHasBeenSuggested = () => set(PUSH_NOTIFICATION_SUGGESTED_KEY);

export const getHasPushBeenPermanentlyDismissed = () =>
  getIsSet(PUSH_NOTIFICATION_SUGGESTION_PERMANENTLY_DISMISSED_KEY);
export const setPushHasBeenPermanentlyDismissed = () => set(PUSH_NOTIFICATION_SUGGESTION_PERMANENTLY_DISMISSED_KEY);
