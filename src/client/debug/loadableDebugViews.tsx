import type { ComponentType } from 'react';
import { lazyView } from '../routing/lazyView.tsx';
import { useAppSelector } from '../store/storeHooks.ts';
import { isDebugEnabledSelector } from './debugStateSelector.ts';

/** Makes a view that is neither fetched nor drawn until debugging is on. */
const whileDebugging = (View: ComponentType) =>
  function DebugView() {
    return useAppSelector(isDebugEnabledSelector) && <View />;
  };

export const LoadableWorkspaceDebugTools = whileDebugging(
  lazyView(() => import('./WorkspaceDebugTools.tsx'), 'WorkspaceDebugTools'),
);

export const LoadableCanvasDebugOverlays = whileDebugging(
  lazyView(() => import('./overlays/CanvasDebugOverlays.tsx'), 'CanvasDebugOverlays'),
);
