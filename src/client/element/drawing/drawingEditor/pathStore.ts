import type { DrawingPathRecord, DrawingPaths, FreehandPoint } from '#common/drawings/drawingModel.ts';
import { getFullness, getPointsLeft } from '#common/drawings/drawingRoom.ts';
import { leaveOutPoints } from '#common/drawings/leaveOutPoints.ts';
import { MAX_UNDO_SIZE } from './drawingEditorConstants.ts';
import { createPath, type Pen, pointHasPressure } from './pathUtils.ts';
import { rebasePaths } from './rebasePaths.ts';

type PathHistory = {
  paths: DrawingPaths;
  undoStack: DrawingPaths[];
  redoStack: DrawingPaths[];
  /** The undo steps of discarded strokes, which come back with them. */
  discardedSteps?: DrawingPaths[];
};

/** The strokes of one open editor. The stroke in progress stands apart, so that a new point redraws nothing else. */
export function createPathStore(initialPaths: DrawingPaths) {
  let history: PathHistory = { paths: initialPaths, undoStack: [], redoStack: [] };
  let currentPath: DrawingPathRecord | undefined;
  let maxPoints = 0;
  let pixelSize = 1;
  const listeners = new Set<() => void>();

  function notify() {
    for (const listener of listeners) listener();
  }

  function setHistory(next: PathHistory) {
    history = next;
    notify();
  }

  function setCurrentPath(path: DrawingPathRecord | undefined) {
    currentPath = path;
    notify();
  }

  /** Changes the strokes in one undo step. */
  function setPaths(paths: DrawingPaths) {
    if (paths === history.paths) return;
    setHistory({ paths, undoStack: [...history.undoStack, history.paths].slice(-MAX_UNDO_SIZE), redoStack: [] });
  }

  return {
    getHistory: () => history,
    getPaths: () => history.paths,
    getCurrentPath: () => currentPath,
    setPaths,

    /** Takes in what others have saved. That is no undo step, and no undo takes it back. */
    rebase(base: DrawingPaths, stored: DrawingPaths) {
      const carryOver = (paths: DrawingPaths) => rebasePaths(paths, base, stored);
      const { paths, undoStack, redoStack, discardedSteps } = history;
      setHistory({
        paths: carryOver(paths),
        undoStack: undoStack.map(carryOver),
        redoStack: redoStack.map(carryOver),
        discardedSteps: discardedSteps?.map(carryOver),
      });
    },

    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },

    beginPath(point: FreehandPoint, pen: Pen, unitsPerPixel: number) {
      pixelSize = unitsPerPixel;
      maxPoints = getPointsLeft(history.paths);
      if (getFullness(history.paths) !== 'full') setCurrentPath(createPath(point, pen));
    },
    cancelPath: () => setCurrentPath(undefined),

    appendPoints(added: readonly FreehandPoint[], color: string | null) {
      if (!currentPath) return;
      const points = [...currentPath.points];
      for (const point of added) {
        const [x, y] = points[points.length - 1];
        if ((point[0] !== x || point[1] !== y) && points.length < maxPoints) points.push(point);
      }
      const hasPressure = currentPath.hasPressure || added.some(pointHasPressure);
      setCurrentPath({ ...currentPath, points, hasPressure, color });
    },

    endPath() {
      const path = currentPath;
      currentPath = undefined;
      if (path) setPaths([...history.paths, leaveOutPoints(path, pixelSize)]);
    },

    /** With `isSameStep`, the last undo step brings these back, too. */
    removePaths(ids: ReadonlySet<string>, isSameStep = false) {
      const kept = history.paths.filter(({ id }) => !ids.has(id));
      if (isSameStep) setHistory({ ...history, paths: kept });
      else if (kept.length < history.paths.length) setPaths(kept);
    },

    undoPath() {
      const { paths, undoStack, redoStack } = history;
      const earlier = undoStack.at(-1);
      if (earlier) setHistory({ paths: earlier, undoStack: undoStack.slice(0, -1), redoStack: [...redoStack, paths] });
    },

    /** Goes back to `paths`. One redo brings back all that came after them. */
    discard(paths: DrawingPaths) {
      const { paths: discarded, undoStack: discardedSteps, redoStack } = history;
      if (discarded !== paths)
        setHistory({ paths, undoStack: [], redoStack: [...redoStack, discarded], discardedSteps });
    },

    redoPath() {
      const { paths, undoStack, redoStack, discardedSteps = [...undoStack, paths] } = history;
      const later = redoStack.at(-1);
      if (later) setHistory({ paths: later, undoStack: discardedSteps, redoStack: redoStack.slice(0, -1) });
    },
  };
}

export type PathStore = ReturnType<typeof createPathStore>;
