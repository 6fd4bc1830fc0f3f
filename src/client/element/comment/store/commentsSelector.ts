import { groupBy } from 'es-toolkit';
import type { RootState } from '#client/store/storeTypes.ts';
import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';

type ThreadProps = { threadId: string };

const NO_COMMENTS: CommentRecord[] = [];

export const getAllComments = (state: RootState) => state.get('comments');

export const getComment = (state: RootState, { _id }: { _id: string }): CommentRecord | undefined =>
  getAllComments(state)[_id];

export const getCommentsByThread = createShallowSelector(getAllComments, (comments) =>
  groupBy(Object.values(comments), ({ threadId }) => threadId),
);

/** A thread's comments in no particular order. The list is a new one whenever any comment has changed. */
export const getThreadComments = (state: RootState, { threadId }: ThreadProps) =>
  getCommentsByThread(state)[threadId] ?? NO_COMMENTS;

/** A thread's comments, the oldest first. */
export const makeGetThreadCommentList = () =>
  createShallowSelector(getThreadComments, (comments) => comments.toSorted((a, b) => a.createdAt - b.createdAt));
