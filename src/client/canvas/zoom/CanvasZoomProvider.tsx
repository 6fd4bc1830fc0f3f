import { type ReactNode, useMemo } from 'react';
import { useAppStore } from '../../store/storeHooks.ts';
import { canvasZoomScaleSelector, canvasZoomTranslationPxSelector } from '../store/canvasSelector.ts';
import { ZoomContext } from './zoomContext.ts';

/** Gives the views on the canvas its committed zoom. */
export function CanvasZoomProvider({ children }: { children?: ReactNode }) {
  const store = useAppStore();
  const zoom = useMemo(
    () => ({
      getContextZoomScale: () => canvasZoomScaleSelector(store.getState()),
      getContextZoomTranslationPx: () => canvasZoomTranslationPxSelector(store.getState()),
    }),
    [store],
  );
  return <ZoomContext value={zoom}>{children}</ZoomContext>;
}
