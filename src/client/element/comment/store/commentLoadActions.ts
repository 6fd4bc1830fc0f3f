import { pickBy } from 'es-toolkit';
import type { ThreadComments } from '#common/api/commentsApi.ts';
import { commentsLoad } from '#common/comments/commentActions.ts';
import type { CommentMap } from '#common/comments/commentModelUtil.ts';
import { deepEqual } from '#common/utils/equality.ts';

/**
 * The action that takes in the comments of an answer; nothing when they hold no news.
 * What happened to a comment while the request was under way is newer than the answer, and stays.
 */
export function loadFetchedComments(answer: ThreadComments, heldBefore: CommentMap, held: CommentMap) {
  const isUntouched = (id: string) => heldBefore[id] === held[id];
  const comments = pickBy(answer.comments, (comment, id) => isUntouched(id) && !deepEqual(comment, held[id]));
  const removedIds = answer.removedCommentIds?.filter((id) => held[id] && isUntouched(id)) ?? [];

  const hasNews = removedIds.length > 0 || Object.keys(comments).length > 0;
  return hasNews ? commentsLoad({ comments: comments as CommentMap, removedIds }) : undefined;
}
