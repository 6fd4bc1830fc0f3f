import { GRID_SIZE_LOCAL_STORAGE_KEY } from '../../platform/platformAppModeUtils.ts';
import { localStorageService, trySetLocalStorageItem } from '../services/localStorage/localStorage.ts';
import type { GridSizeName } from './gridConstants.ts';

// Keeps the size of the interface in this browser's local storage.

export const getGridSizeLocalStorage = () => localStorageService.getItem(GRID_SIZE_LOCAL_STORAGE_KEY);

export const setGridSizeLocalStorage = (name: GridSizeName) =>
  trySetLocalStorageItem(GRID_SIZE_LOCAL_STORAGE_KEY, name);
