import { omit } from 'es-toolkit';
import type { CommentChangeAction, CommentsLoadAction, CommentUpdate } from '#common/comments/commentActions.ts';
import { COMMENTS_ADD, COMMENTS_DELETE, COMMENTS_LOAD, COMMENTS_UPDATE } from '#common/comments/commentConstants.ts';
import type { CommentMap, CommentRecord } from '#common/comments/commentModelUtil.ts';

const NO_COMMENTS: CommentMap = {};

const applyUpdate = (comment: CommentRecord, { text, contentUpdate, createdAt }: CommentUpdate): CommentRecord => ({
  ...comment,
  text: text || comment.text,
  createdAt: createdAt ?? comment.createdAt,
  ...(contentUpdate && { content: { ...comment.content, ...contentUpdate.changes } }),
});

export function commentsReducer(state = NO_COMMENTS, action: CommentsLoadAction | CommentChangeAction): CommentMap {
  switch (action.type) {
    case COMMENTS_LOAD:
      return { ...omit(state, action.removedIds ?? []), ...action.comments };
    case COMMENTS_ADD: {
      const { _id, threadId, userId, text, createdAt, content, copyMark } = action;
      const comment = {
        _id,
        threadId,
        userId,
        text,
        createdAt,
        ...(content && { content }),
        ...(copyMark && { copyMark }),
      };
      return { ...state, [_id]: comment };
    }
    case COMMENTS_UPDATE:
      return state[action._id] ? { ...state, [action._id]: applyUpdate(state[action._id], action) } : state;
    case COMMENTS_DELETE:
      return state[action._id] ? omit(state, [action._id]) : state;
    default:
      return state;
  }
}
