import type { ComponentType } from 'react';
import { ErrorBoundary } from '../../components/error/ErrorBoundary.tsx';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getHasLiveCollaborators } from './liveCollaborationSelector.ts';

const Nothing = () => null;

/** Fetches and draws a view only while somebody else is on the board. The board works without it. */
export const whileOthersAreHere = <Props extends object>(View: ComponentType<Props>) =>
  function LiveView(props: Props) {
    if (!useAppSelector(getHasLiveCollaborators)) return null;
    return (
      <ErrorBoundary ErrorRenderer={Nothing}>
        <View {...props} />
      </ErrorBoundary>
    );
  };

export const LoadableLiveCollaborationManager = whileOthersAreHere(
  lazyView(() => import('./LiveCollaborationManager.ts'), 'LiveCollaborationManager'),
);

export const LoadableCanvasLiveCursors = whileOthersAreHere(
  lazyView(() => import('./cursorTracking/CanvasLiveCursors.tsx'), 'CanvasLiveCursors'),
);

export const LoadableLiveDrawings = whileOthersAreHere(
  lazyView(
    () => import('../../element/drawing/liveDrawing/LiveDrawingCanvasRenderer.tsx'),
    'LiveDrawingCanvasRenderer',
  ),
);
