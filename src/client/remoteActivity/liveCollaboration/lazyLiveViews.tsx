import type { ComponentType } from 'react';
import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getHasLiveCollaborators } from './liveCollaborationSelector.ts';

/** A view that is fetched and drawn only while somebody else is on the board. The board works on without it. */
export function lazyLiveView<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  const View = lazyView<Props>(() =>
    load().catch((error) => {
      manuallyReportError({ errorMessage: 'Unable to load live collaboration', level: ROLLBAR_LEVELS.WARNING, error });
      return () => null;
    }),
  );

  return function LiveView(props: Props) {
    return useAppSelector(getHasLiveCollaborators) && <View {...props} />;
  };
}

export const LazyLiveCollaborationManager = lazyLiveView(
  async () => (await import('./LiveCollaborationManager.ts')).LiveCollaborationManager,
);

export const LazyCanvasLiveCursors = lazyLiveView(
  async () => (await import('./cursorTracking/CanvasLiveCursors.tsx')).CanvasLiveCursors,
);

export const LazyLiveDrawings = lazyLiveView<object>(
  async () =>
    (await import('../../element/drawing/liveDrawing/LiveDrawingCanvasRenderer.tsx')).LiveDrawingCanvasRenderer,
);
