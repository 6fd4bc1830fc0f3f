import { Map as ImMap } from 'immutable';
import type { socketDisconnect } from '#client/utils/socket/socketActions.ts';
import { SOCKET_DISCONNECT } from '#client/utils/socket/socketConstants.ts';
import type { ActionFlags } from '#common/actions/actionTypes.ts';
import { getUserIdFromAction } from '#common/actionUtils.ts';
import type { CommentTypingAction } from '#common/comments/commentActions.ts';
import { COMMENTS_TYPING_PING, COMMENTS_TYPING_STOP } from '#common/comments/commentConstants.ts';

/** The time of the latest ping, by user id. */
type ThreadActivity = ImMap<string, number>;
type CommentThreadsState = ImMap<string, ThreadActivity>;

export function commentThreadActivityReducer(
  state: CommentThreadsState = ImMap(),
  action: (CommentTypingAction | ReturnType<typeof socketDisconnect>) & ActionFlags,
): CommentThreadsState {
  if (action.type === SOCKET_DISCONNECT) return state.clear();
  const userId = action.remote && getUserIdFromAction(action);
  if (!userId) return state;

  switch (action.type) {
    case COMMENTS_TYPING_PING:
      return state.setIn([action.threadId, userId], action.timestamp);
    case COMMENTS_TYPING_STOP:
      return state.deleteIn([action.threadId, userId]);
    default:
      return state;
  }
}
