import { type ReactNode, useMemo } from 'react';
import { useAppStore } from '../../store/storeHooks.ts';
import { canvasZoomScaleSelector, canvasZoomTranslationPxPojoSelector } from '../store/canvasZoomSelector.ts';
import { ZoomContext } from './zoomContext.ts';

/** Gives the views on the canvas its committed zoom. */
export function CanvasZoomProvider({ children }: { children?: ReactNode }) {
  const store = useAppStore();
  const zoom = useMemo(
    () => ({
      getContextZoomScale: () => canvasZoomScaleSelector(store.getState()),
      getContextZoomTranslationPx: () => canvasZoomTranslationPxPojoSelector(store.getState()),
    }),
    [store],
  );
  return <ZoomContext value={zoom}>{children}</ZoomContext>;
}
