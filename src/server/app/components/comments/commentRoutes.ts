import { COMMENTS_ROUTE, type CommentsResponse } from '#common/api/commentsApi.ts';
import { readIds } from '../../http/input.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { createElementAnswer } from '../boards/elementAnswer.ts';
import { toCommentMap } from './commentAnswers.ts';

function getComments({ query, comments, elements, holder }: GuestCall): CommentsResponse {
  const { isAvailable } = createElementAnswer(elements, holder);
  const readable = readIds(query).flatMap((id) => {
    const stored = comments.get(id);
    const thread = stored && !stored.isDeleted && elements.getRow(stored.comment.threadId);
    return thread && isAvailable(thread) ? stored.comment : [];
  });
  return { comments: toCommentMap(readable, holder) };
}

export const commentRoutes: Route[] = [{ method: 'GET', path: COMMENTS_ROUTE, access: 'guest', handle: getComments }];
