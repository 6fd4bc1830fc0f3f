import type { ComponentType } from 'react';
import { lazyView } from '../routing/lazyView.tsx';
import { useAppSelector } from '../store/storeHooks.ts';
import { isDebugEnabledSelector } from './debugStateSelector.ts';

/** Is neither fetched nor drawn until debugging is on. */
function debugView(load: () => Promise<ComponentType>) {
  const View = lazyView(load);
  return function DebugView() {
    return useAppSelector(isDebugEnabledSelector) && <View />;
  };
}

export const LazyWorkspaceDebugTools = debugView(
  async () => (await import('./WorkspaceDebugTools.tsx')).WorkspaceDebugTools,
);

export const LazyCanvasDebugOverlays = debugView(
  async () => (await import('./overlays/CanvasDebugOverlays.tsx')).CanvasDebugOverlays,
);
