import type { NativeSafeArea } from '../nativePlugins.ts';
import { safeAreaSingleton } from './safeAreaSingleton.ts';

function setVariables(prefix: string, values: Record<string, number | undefined>) {
  for (const [key, value] of Object.entries(values)) {
    document.documentElement.style.setProperty(`${prefix}${key}`, `${value || 0}px`);
  }
}

/** Hands what the native app reports to the code that places sheets, and to the style sheets. */
export function updateSafeAreaValues(data: NativeSafeArea) {
  safeAreaSingleton.setSafeAreaData(data);
  setVariables('--native-safe-area-', data.safeAreaInsets);
  setVariables('--keyboard-toolbar-bottom-', data.safeAreaKeyboard);
}
