import { keyBy, partition } from 'es-toolkit';
import type { ThreadComments } from '#common/api/commentsApi.ts';
import type { CommentMap, CommentRecord } from '#common/comments/commentModelUtil.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { type ElementAnswer, withoutMentionDetails } from '../boards/elementAnswer.ts';
import type { CommentStore } from './commentStore.ts';

/** The comments by id, in the form in which the holder may see them. */
export function toCommentMap(comments: CommentRecord[], holder: PermissionHolder): CommentMap {
  const map = keyBy(comments, ({ _id }) => _id);
  return holder.userId ? map : JSON.parse(JSON.stringify(map, withoutMentionDetails));
}

export function getCommentsOfAnswer(store: CommentStore, answer: ElementAnswer): ThreadComments {
  const [deleted, present] = partition(answer.getThreadIds().flatMap(store.getOfThread), ({ isDeleted }) => isDeleted);
  return {
    comments: toCommentMap(
      present.map(({ comment }) => comment),
      answer.reader.holder,
    ),
    removedCommentIds: deleted.map(({ comment }) => comment._id),
  };
}
