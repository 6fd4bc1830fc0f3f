import {
  COMMENTS_CANCEL_EDITING,
  COMMENTS_PRE_COMMIT,
  COMMENTS_START_EDITING,
  COMMENTS_STOP_EDITING,
} from '#common/comments/commentConstants.ts';
import type { RichText } from '#common/documentEditor/getEditorType.ts';

/** The key is a thread's id for its next comment, a comment's id for an edit of it. */
type InputKey = { _id: string };

export const startEditingComment = ({ _id }: InputKey) => ({ type: COMMENTS_START_EDITING, _id }) as const;

/** Ends the editing of a comment. The unsaved text stays. */
export const stopEditingComment = ({ _id }: InputKey) => ({ type: COMMENTS_STOP_EDITING, _id }) as const;

export const cancelEditingComment = ({ _id }: InputKey) => ({ type: COMMENTS_CANCEL_EDITING, _id }) as const;

export const preCommitComment = ({ _id, text }: InputKey & { text: RichText }) =>
  ({ type: COMMENTS_PRE_COMMIT, _id, text }) as const;

export type LocalCommentAction = ReturnType<
  typeof startEditingComment | typeof stopEditingComment | typeof cancelEditingComment | typeof preCommitComment
>;
