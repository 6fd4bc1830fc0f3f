import type { NativeSafeArea } from '../nativePlugins.ts';

function createSafeAreaSingleton() {
  let held: NativeSafeArea = {
    safeAreaInsets: { top: 0, bottom: 0, left: 0, right: 0 },
    safeAreaKeyboard: { offset: 0, padding: 0 },
  };

  return {
    setSafeAreaData(data: NativeSafeArea) {
      held = data;
    },
    getSafeArea: () => held.safeAreaInsets,
    getSafeAreaKeyboard: () => held.safeAreaKeyboard,
  };
}

export const safeAreaSingleton = createSafeAreaSingleton();
