import { maxBy } from 'es-toolkit';
import { saveActiveEditor } from '#client/components/documentEditor/store/activeEditorActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { commentsAdd, commentsDelete, commentsUpdate } from '#common/comments/commentActions.ts';
import { getNewCommentId } from '#common/comments/commentModelUtil.ts';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import { getEditorJsonText, getEditorJsonWordCount } from '#common/documentEditor/richContentQueries.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { getNewElementId } from '../../actions/elementIdActions.ts';
import { getCommentDrafts, getLocalCommentInputIsEditing, getLocalCommentInputText } from './commentsInputSelector.ts';
import { getComment, getThreadComments } from './commentsSelector.ts';
import { cancelEditingComment, preCommitComment } from './localCommentActions.ts';

export const addComment =
  ({ threadId, text }: { threadId: string; text: RichText }): AppThunk =>
  (dispatch, getState) => {
    const _id = getNewCommentId(dispatch(getNewElementId()));
    // The comments stand in the order of their times: with a slow clock, an answer would stand above its question.
    const newest = maxBy(getThreadComments(getState(), { threadId }), (comment) => comment.createdAt);
    const createdAt = Math.max(getCurrentTime(), newest ? newest.createdAt + 1 : 0);
    dispatch(commentsAdd({ _id, threadId, text, userId: getCurrentUserId(getState()), createdAt }));
  };

export const updateComment =
  ({ _id, text }: { _id: string; text: RichText }): AppThunk =>
  (dispatch, getState) => {
    const comment = getComment(getState(), { _id });
    if (comment) dispatch(commentsUpdate({ _id, threadId: comment.threadId, text }));
  };

export const deleteComment =
  ({ _id }: { _id: string }): AppThunk =>
  (dispatch, getState) => {
    const comment = getComment(getState(), { _id });
    if (comment) dispatch(commentsDelete({ _id, threadId: comment.threadId }));
  };

/** An editor hands over its text once more when it goes, by which time the edit may be saved or the comment deleted. */
export const keepCommentEdit =
  ({ _id, text }: { _id: string; text: RichText }): AppThunk =>
  (dispatch, getState) => {
    if (getLocalCommentInputIsEditing(getState(), { _id })) dispatch(preCommitComment({ _id, text }));
  };

/** An edit that is left is saved when its wording has changed, and dropped when it is the same or empty. */
export const leaveCommentEdit =
  ({ _id }: { _id: string }): AppThunk =>
  (dispatch, getState) => {
    const text = getLocalCommentInputText(getState(), { _id });
    const savedWords = getEditorJsonText(getComment(getState(), { _id })?.text);
    if (text && getEditorJsonWordCount(text) > 0 && getEditorJsonText(text) !== savedWords) {
      dispatch(updateComment({ _id, text }));
    }
    dispatch(cancelEditingComment({ _id }));
  };

/** For when the board or the page goes before the editor has handed over its text. */
export const leaveAllCommentEdits = (): AppThunk => (dispatch, getState) => {
  dispatch(saveActiveEditor());
  for (const { _id } of getCommentDrafts(getState())) {
    if (getComment(getState(), { _id })) dispatch(leaveCommentEdit({ _id }));
  }
};
