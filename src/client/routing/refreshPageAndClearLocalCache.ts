import { setAppLocalCacheResetLocalStorage } from '../offline/appLocalCacheStorageService.ts';
import { refreshPage } from './pageLoad.ts';

/** Leaves the clearing to the next start: this page may be broken, and may still save a snapshot as it goes. */
export function refreshPageAndClearLocalCache() {
  setAppLocalCacheResetLocalStorage('true');
  refreshPage();
}
