import { memo } from 'react';
import { useLiveCollaborationSelector } from '#client/remoteActivity/liveCollaboration/liveCollaborationStore.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { globalGridSizeSelector } from '#client/utils/grid/gridSizeSelector.ts';
import type { DrawingPathRecord } from '#common/drawings/drawingModel.ts';
import { getCurrentBoardCanvasOriginPx } from '../../selectors/currentBoardSelector.ts';
import { HiddenAnnotation } from '../annotation/HiddenAnnotation.tsx';
import { DrawingPath } from '../drawingEditor/canvas/DrawingPath.tsx';
import { scalePoints } from './liveDrawingActions.ts';
import './LiveDrawingCanvasRenderer.scss';

const LivePath = memo(function LivePath({ path, gridSize }: { path: DrawingPathRecord; gridSize: number }) {
  return <DrawingPath path={scalePoints(path, gridSize)} />;
});

/** Shows in the canvas document the strokes that the others have not saved yet. */
export function LiveDrawingCanvasRenderer() {
  const drawings = useLiveCollaborationSelector((state) => state.get('liveDrawing'));
  const gridSize = useAppSelector(globalGridSizeSelector);
  const origin = useAppSelector(getCurrentBoardCanvasOriginPx);

  return [...drawings].map(([userId, { paths, editedDrawingId }]) => (
    <div key={userId} className="LiveDrawingCanvasRenderer" style={{ left: -origin.x, top: -origin.y }}>
      {editedDrawingId && <HiddenAnnotation elementId={editedDrawingId} />}
      <svg aria-hidden>
        {paths.map((path) => (
          <LivePath key={path.id} {...{ path, gridSize }} />
        ))}
      </svg>
    </div>
  ));
}
