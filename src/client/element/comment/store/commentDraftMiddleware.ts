import { isAction } from '#common/actionUtils.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import type { UserNavigateAction } from '#common/users/userNavigationActions.ts';
import { isOwnLogoutAction } from '../../../auth/authUtils.ts';
import type { AppMiddleware } from '../../../store/storeTypes.ts';
import { getCurrentUserId } from '../../../user/currentUserSelector.ts';
import { leaveAllCommentEdits } from './commentActions.ts';
import { getCommentDrafts } from './commentsInputSelector.ts';
import { preCommitComment } from './localCommentActions.ts';

/**
 * The service can end a session while somebody writes a comment. Nobody but its author can send it, so it waits here
 * until they have signed in again and are back on a board. Whoever signs out has been asked whether to discard it.
 */
export const commentDraftMiddleware: AppMiddleware = ({ dispatch, getState }) => {
  let kept: { userId: string; drafts: ReturnType<typeof getCommentDrafts> } | undefined;

  return (next) => (action) => {
    if (isOwnLogoutAction(action) && (action.remote || !action.sync))
      kept = { userId: getCurrentUserId(getState()), drafts: getCommentDrafts(getState()) };
    const isNavigation = !action.remote && isAction<UserNavigateAction>(action, USER_NAVIGATE);
    // A navigation drops all that is being written, but the edit of a posted comment is saved however it is left.
    if (isNavigation && action.persist) dispatch(leaveAllCommentEdits());
    const result = next(action);

    if (kept && isNavigation) {
      const { userId, drafts } = kept;
      kept = undefined;
      if (userId === getCurrentUserId(getState())) for (const draft of drafts) dispatch(preCommitComment(draft));
    }
    return result;
  };
};
