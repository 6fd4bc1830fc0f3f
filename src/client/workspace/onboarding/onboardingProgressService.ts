import { localStorageService, trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';

// Keeps the onboarding's place in this browser's local storage.

/** Holds the step at which the next start of the application goes on. */
export const ONBOARDING_PROGRESS_LOCAL_STORAGE_KEY = 'quorvine.onboarding.progress';

export const getOnboardingProgressStep = () => localStorageService.getItem(ONBOARDING_PROGRESS_LOCAL_STORAGE_KEY);

export const setOnboardingProgressStep = (stepId: string) =>
  trySetLocalStorageItem(ONBOARDING_PROGRESS_LOCAL_STORAGE_KEY, stepId);

export const clearOnboardingProgressStep = () => localStorageService.removeItem(ONBOARDING_PROGRESS_LOCAL_STORAGE_KEY);
