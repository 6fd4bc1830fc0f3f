import type { DrawingPathRecord, DrawingPaths } from '#common/drawings/drawingModel.ts';
import type { PathStore } from '../drawingEditor/pathStore.ts';
import {
  type LiveDrawingAction,
  scalePoints,
  setLiveDrawingPaths,
  updateLiveDrawingPath,
} from './liveDrawingActions.ts';

const UPDATE_INTERVAL = 120;

export type Broadcast = { store: PathStore; editedDrawingId: string | null; gridSize: number };

/** Tells the others of an editor's strokes. Answers the function that ends it and takes the strokes back. */
export function broadcastPaths(
  { store, editedDrawingId, gridSize }: Broadcast,
  send: (action: LiveDrawingAction) => void,
) {
  let sentPaths: DrawingPaths | undefined;
  let sentCurrentPath: DrawingPathRecord | undefined;
  let pause: ReturnType<typeof setTimeout> | undefined;
  const toGridUnits = (path: DrawingPathRecord) => scalePoints(path, 1 / gridSize);

  /** Reads the stroke when it is sent, so that a late update never brings back one that has ended. */
  function sendCurrentPath() {
    const path = store.getCurrentPath();
    pause = undefined;
    if (!path || path === sentCurrentPath) return;
    sentCurrentPath = path;
    send(updateLiveDrawingPath(toGridUnits(path)));
    pause = setTimeout(sendCurrentPath, UPDATE_INTERVAL);
  }

  function handleChange() {
    const wasCancelled = sentCurrentPath && !store.getCurrentPath();
    if (store.getPaths() !== sentPaths || wasCancelled) {
      sentPaths = store.getPaths();
      sentCurrentPath = undefined;
      send(setLiveDrawingPaths(sentPaths.map(toGridUnits), editedDrawingId));
    }
    if (pause === undefined) sendCurrentPath();
  }

  const unsubscribe = store.subscribe(handleChange);
  handleChange();

  return () => {
    unsubscribe();
    clearTimeout(pause);
    send(setLiveDrawingPaths([], null));
  };
}
