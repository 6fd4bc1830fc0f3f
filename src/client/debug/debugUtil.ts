import { localStorageService } from '../utils/services/localStorage/localStorage.ts';
import {
  DEBUG_DISABLE_CACHE_LOCAL_STORAGE_KEY,
  DEBUG_DISABLE_LOCAL_CACHE_RESET_LOCAL_STORAGE_KEY,
  DEBUG_LOCAL_STORAGE_KEY,
  DEBUG_SUB_COMPONENT_KEY_PREFIX,
  DebugSettingName,
} from './debugConstants.ts';

export type DebugValue = boolean | number | string;
export type DebugSettings = Record<string, DebugValue | undefined>;

let debugSettings: DebugSettings = {};

export const getDebugSettings = () => debugSettings;
export const isDebugEnabledExplicitly = (name: string) => Boolean(debugSettings[name]);
export const isGlobalDebugEnabled = () => isDebugEnabledExplicitly(DebugSettingName.GLOBAL);

/** The setting "a.b.c", else "a.b", else "a", else the global switch. */
export function getDebugValue(name: string): DebugValue {
  const lastDot = name.lastIndexOf('.');
  return debugSettings[name] ?? (lastDot < 0 ? isGlobalDebugEnabled() : getDebugValue(name.slice(0, lastDot)));
}

export const isDebugEnabled = (name: string = DebugSettingName.GLOBAL) => Boolean(getDebugValue(name));

export function setDebugSettings(settings: DebugSettings) {
  debugSettings = settings;
  if (isGlobalDebugEnabled()) console.info('[debug] Set debug settings:', debugSettings);
}

/** Lasts as long as the page: nothing is written back to storage. */
export function setDebugValue(name: string, value: DebugValue) {
  debugSettings[name] = value;
  if (isGlobalDebugEnabled()) console.info('[debug] Settings updated:', debugSettings);
}

export const enableDebug = (name: string = DebugSettingName.GLOBAL) => setDebugValue(name, true);

function readDebugValue(key: string): DebugValue | undefined {
  const text = localStorageService.getItem(key);
  if (text === null) return undefined;
  if (text === 'true' || text === 'false') return text === 'true';
  const number = Number.parseInt(text, /^\s*[+-]?0x/i.test(text) ? 16 : 10);
  return Number.isNaN(number) ? text : number;
}

function getDebugSettingsFromLocalStorage(): DebugSettings {
  const settings: DebugSettings = {};
  for (let index = 0; index < localStorageService.length; index++) {
    const key = localStorageService.key(index);
    if (key?.startsWith(DEBUG_SUB_COMPONENT_KEY_PREFIX)) {
      settings[key.slice(DEBUG_SUB_COMPONENT_KEY_PREFIX.length)] = readDebugValue(key);
    }
  }
  // The global switch is read last, as it has a key of its own: one with the prefix and its name says nothing.
  settings[DebugSettingName.GLOBAL] = readDebugValue(DEBUG_LOCAL_STORAGE_KEY) ?? false;
  return settings;
}

export const initialiseDebugSettingsFromLocalStorage = () => setDebugSettings(getDebugSettingsFromLocalStorage());

export const shouldDisableCache = () => readDebugValue(DEBUG_DISABLE_CACHE_LOCAL_STORAGE_KEY) === true;
export const shouldDisableLocalCacheReset = () =>
  readDebugValue(DEBUG_DISABLE_LOCAL_CACHE_RESET_LOCAL_STORAGE_KEY) === true;
