import { keyBy } from 'es-toolkit';
import type { CommentMap, CommentRecord } from '#common/comments/commentModelUtil.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { withoutMentionDetails } from '../boards/elementAnswer.ts';

/** The comments by id, in the form in which the holder may see them. */
export function toCommentMap(comments: CommentRecord[], holder: PermissionHolder): CommentMap {
  const map = keyBy(comments, ({ _id }) => _id);
  return holder.userId ? map : JSON.parse(JSON.stringify(map, withoutMentionDetails));
}
