import { localStorageService, trySetLocalStorageItem } from '../utils/services/localStorage/localStorage.ts';

// Notes in this browser's local storage when the page was last left, and whether its snapshot is to be thrown away.

const LAST_REFRESH_TIME_LOCAL_STORAGE_KEY = 'quorvine.lastRefreshTime';
const RESET_APP_CACHE_LOCAL_STORAGE_KEY = 'quorvine.appLocalCacheReset';

export const getLastRefreshTimeLocalStorage = () => localStorageService.getItem(LAST_REFRESH_TIME_LOCAL_STORAGE_KEY);
export const setLastRefreshTimeLocalStorage = (time: string) =>
  trySetLocalStorageItem(LAST_REFRESH_TIME_LOCAL_STORAGE_KEY, time);

export const getAppLocalCacheResetLocalStorage = () => localStorageService.getItem(RESET_APP_CACHE_LOCAL_STORAGE_KEY);
export const setAppLocalCacheResetLocalStorage = (isDue: 'true' | 'false') =>
  trySetLocalStorageItem(RESET_APP_CACHE_LOCAL_STORAGE_KEY, isDue);
