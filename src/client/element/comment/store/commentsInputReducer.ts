import { Map as ImMap } from 'immutable';
import type { ActionFlags } from '#common/actions/actionTypes.ts';
import type { CommentChangeAction } from '#common/comments/commentActions.ts';
import {
  COMMENTS_ADD,
  COMMENTS_CANCEL_EDITING,
  COMMENTS_DELETE,
  COMMENTS_PRE_COMMIT,
  COMMENTS_START_EDITING,
  COMMENTS_STOP_EDITING,
  COMMENTS_UPDATE,
} from '#common/comments/commentConstants.ts';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import type { UserNavigateAction } from '#common/users/userNavigationActions.ts';
import type { LocalCommentAction } from './localCommentActions.ts';

/** An editor hands over its text only now and then. While `isEditing`, it may hold more than `text`. */
type CommentInput = { isEditing?: boolean; text?: RichText };

/** The inputs by the id of a thread or of a comment. */
type CommentsInputState = ImMap<string, CommentInput>;

type InputAction = (LocalCommentAction | CommentChangeAction | UserNavigateAction) & ActionFlags;

export function commentsInputReducer(state: CommentsInputState = ImMap(), action: InputAction): CommentsInputState {
  switch (action.type) {
    case COMMENTS_START_EDITING:
      return state.update(action._id, (input) => ({ ...input, isEditing: true }));
    case COMMENTS_STOP_EDITING:
      return state.update(action._id, (input) => ({ ...input, isEditing: false }));
    case COMMENTS_PRE_COMMIT:
      return state.update(action._id, (input) => ({ ...input, text: action.text }));
    case COMMENTS_CANCEL_EDITING:
    case COMMENTS_DELETE:
      return state.delete(action._id);
    case COMMENTS_UPDATE:
      return action.text ? state.delete(action._id) : state;
    case COMMENTS_ADD:
      return action.isUndo || action.isRedo ? state : state.delete(action.threadId);
    case USER_NAVIGATE:
      // A navigation that is not kept comes from a new connection, and only repeats where the user is.
      return action.persist === false ? state : state.clear();
    default:
      return state;
  }
}
