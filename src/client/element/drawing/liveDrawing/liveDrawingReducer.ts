import { Map as ImMap } from 'immutable';
import type { LiveCollaborationSocketAction } from '#client/remoteActivity/liveCollaboration/liveCollaborationActions.ts';
import {
  LIVE_COLLABORATION_SOCKET_DISCONNECT,
  LIVE_COLLABORATION_SOCKET_UPDATE_CHANNEL,
} from '#client/remoteActivity/liveCollaboration/liveCollaborationConstants.ts';
import { type DrawingPathRecord, type DrawingPaths, isDrawingPath, readPaths } from '#common/drawings/drawingModel.ts';
import {
  LIVE_DRAWING_END,
  LIVE_DRAWING_SET_PATHS,
  LIVE_DRAWING_UPDATE_PATH,
} from '#common/drawings/liveDrawingConstants.ts';
import type { LiveDrawingAction } from './liveDrawingActions.ts';

/** What the others are drawing and have not saved yet, by user id. */
export type LiveDrawingState = ImMap<string, { paths: DrawingPaths; editedDrawingId?: string | null }>;

/** In pixels, far beyond any pen. A broader stroke would hide the board from everybody while it is drawn. */
const MAX_SIZE = 1000;

/** Pressure widens a stroke by up to this share of its size. */
const MAX_THINNING = 1;

const isShown = ({ size, thinning = 0 }: DrawingPathRecord) => size <= MAX_SIZE && Math.abs(thinning) <= MAX_THINNING;

function liveDrawingUpdatePathReducer(state: LiveDrawingState, userId: string, path: DrawingPathRecord) {
  if (!isDrawingPath(path) || !isShown(path)) return state;
  const held = state.get(userId);
  const others = held?.paths.filter(({ id }) => id !== path.id) ?? [];
  return state.set(userId, { ...held, paths: [...others, path] });
}

export function liveDrawingReducer(
  state: LiveDrawingState = ImMap(),
  action: (LiveDrawingAction | LiveCollaborationSocketAction) & { remote?: boolean; userId?: string },
): LiveDrawingState {
  const { type, remote, userId } = action;
  if (type === LIVE_COLLABORATION_SOCKET_DISCONNECT || type === LIVE_COLLABORATION_SOCKET_UPDATE_CHANNEL) {
    return state.clear();
  }
  if (!remote || !userId) return state;

  switch (action.type) {
    case LIVE_DRAWING_SET_PATHS:
      return state.set(userId, {
        paths: readPaths(action.paths).filter(isShown),
        editedDrawingId: action.editedDrawingId,
      });
    case LIVE_DRAWING_UPDATE_PATH:
      return liveDrawingUpdatePathReducer(state, userId, action.path);
    case LIVE_DRAWING_END:
      return state.delete(userId);
    default:
      return state;
  }
}
