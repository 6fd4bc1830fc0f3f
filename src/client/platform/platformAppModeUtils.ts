import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { localStorageService, trySetLocalStorageItem } from '../utils/services/localStorage/localStorage.ts';

const LAST_APP_MODE_KEY = 'quorvine.lastAppMode';
export const GRID_SIZE_LOCAL_STORAGE_KEY = 'quorvine.gridSize';

export function getLastAppMode(): QuorvineApplicationMode | null {
  const stored = localStorageService.getItem(LAST_APP_MODE_KEY);
  if (stored === 'mobileLegacy') return QuorvineApplicationMode.mobile;
  return Object.values(QuorvineApplicationMode).find((mode) => mode === stored) ?? null;
}

export const setLastAppMode = (mode: QuorvineApplicationMode) => trySetLocalStorageItem(LAST_APP_MODE_KEY, mode);

export const isMobileGridSizeStored = () => localStorageService.getItem(GRID_SIZE_LOCAL_STORAGE_KEY) === 'mobile';
