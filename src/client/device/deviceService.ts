import { localStorageService, trySetLocalStorageItem } from '../utils/services/localStorage/localStorage.ts';
import { createDeviceId } from './deviceSessionIdCreator.ts';

// Keeps this device's id in the browser's local storage.

export const DEVICE_ID_LOCAL_STORAGE_KEY = 'qdid';

// Keeps the id stable where storage keeps nothing, as in the shell.
let lastStoredDeviceId: string | undefined;

export function storeDeviceId(id: string): string {
  lastStoredDeviceId = id;
  trySetLocalStorageItem(DEVICE_ID_LOCAL_STORAGE_KEY, id);
  return id;
}

export const retrieveDeviceId = () => localStorageService.getItem(DEVICE_ID_LOCAL_STORAGE_KEY) || lastStoredDeviceId;

/** Names this installation: one browser profile or one desktop application. */
export const getDeviceId = () => retrieveDeviceId() || storeDeviceId(createDeviceId());
