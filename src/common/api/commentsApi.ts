import type { CommentMap } from '../comments/commentModelUtil.ts';

/** Asked with GET, with `ids` and `tokens`. */
export const COMMENTS_ROUTE = 'comments';

/** Unknown, deleted and unreadable comments are left out. */
export type CommentsResponse = { comments: CommentMap };

/** What comes with the threads of an answer: all their comments, and the ids of those that were deleted. */
export type ThreadComments = CommentsResponse & { removedCommentIds?: string[] };
