import type { DrawingPathRecord, DrawingPaths } from '#common/drawings/drawingModel.ts';
import {
  LIVE_DRAWING_END,
  LIVE_DRAWING_SET_PATHS,
  LIVE_DRAWING_UPDATE_PATH,
} from '#common/drawings/liveDrawingConstants.ts';
import { roundDecimal } from '#common/maths/roundToStep.ts';

// Points travel in grid units of the board's plane. The service adds the sender's `userId`.

export const setLiveDrawingPaths = (paths: DrawingPaths, editedDrawingId: string | null) =>
  ({ type: LIVE_DRAWING_SET_PATHS, paths, editedDrawingId, sync: true }) as const;

export const updateLiveDrawingPath = (path: DrawingPathRecord) =>
  ({ type: LIVE_DRAWING_UPDATE_PATH, path, sync: true }) as const;

export const endLiveDrawing = (userId: string) => ({ type: LIVE_DRAWING_END, userId, remote: true }) as const;

export type LiveDrawingAction = ReturnType<
  typeof setLiveDrawingPaths | typeof updateLiveDrawingPath | typeof endLiveDrawing
>;

/** Scales the points of a stroke, but leaves its size alone, which stays in pixels. */
export const scalePoints = (path: DrawingPathRecord, factor: number): DrawingPathRecord => ({
  ...path,
  points: path.points.map(([x, y, pressure]) => [roundDecimal(x * factor, 3), roundDecimal(y * factor, 3), pressure]),
});
