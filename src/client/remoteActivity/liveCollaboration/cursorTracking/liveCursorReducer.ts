import { pick } from 'es-toolkit';
import { Map as ImMap } from 'immutable';
import type { ActionFlags } from '#common/actions/actionTypes.ts';
import type { LiveCursorAction } from '#common/users/liveCursor/liveCursorActions.ts';
import { CURSOR_REMOVE, CURSOR_UPDATE, type LiveCursor } from '#common/users/liveCursor/liveCursorConstants.ts';
import type { LiveCollaborationSocketAction } from '../liveCollaborationActions.ts';
import {
  LIVE_COLLABORATION_SOCKET_DISCONNECT,
  LIVE_COLLABORATION_SOCKET_UPDATE_CHANNEL,
} from '../liveCollaborationConstants.ts';

/** The cursors by user id. */
type LiveCursorState = ImMap<string, LiveCursor>;

export function liveCursorReducer(
  state: LiveCursorState = ImMap(),
  action: (LiveCursorAction | LiveCollaborationSocketAction) & ActionFlags,
): LiveCursorState {
  switch (action.type) {
    case CURSOR_UPDATE:
      if (!action.remote || !action.userId) return state;
      return state.update(action.userId, (cursor) => ({
        ...cursor,
        ...pick(action, ['x', 'y', 'status', 'cursorType']),
      }));
    case CURSOR_REMOVE:
      return action.remote ? state.delete(action.userId) : state;
    case LIVE_COLLABORATION_SOCKET_DISCONNECT:
    case LIVE_COLLABORATION_SOCKET_UPDATE_CHANNEL:
      return state.clear();
    default:
      return state;
  }
}
