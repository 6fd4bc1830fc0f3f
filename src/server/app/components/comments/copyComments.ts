import { commentsLoad } from '#common/comments/commentActions.ts';
import { getNewCommentId } from '#common/comments/commentModelUtil.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getCommentWork, getCopyMark } from '#common/elements/utils/handWork.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { getHomeBoardIds } from '../elementChanges/audience.ts';
import type { ChangeContext } from '../elementChanges/elementChecks.ts';
import { requireShare } from '../elementChanges/feedbackShare.ts';
import { toCommentMap } from './commentAnswers.ts';

/** `rootId` is the copy as a whole, in which the thread may lie. */
type ThreadCopy = { originalId: ElementId; threadId: ElementId; rootId: ElementId };

/** Takes any pair of an original and its copy. Nobody's words are put into a talk that is already going on. */
export function copyComments(context: ChangeContext, { originalId, threadId, rootId }: ThreadCopy) {
  const { comments, elements, ids, session, holder } = context;
  const originals = comments.getOfThread(originalId).filter(({ isDeleted }) => !isDeleted);
  if (originals.length === 0 || !elements.getRow(threadId) || comments.getOfThread(threadId).length > 0) return;

  const copies = originals.map(({ comment }) => ({
    ...comment,
    _id: getNewCommentId(ids.nextElementId()),
    threadId,
    copyMark: getCopyMark(rootId, getCommentWork(comment)),
  }));
  for (const comment of copies) comments.save({ comment, isDeleted: false });
  requireShare(context, 'comments', threadId);

  const channels = [getPersonalUserChannel(session.userId), ...getHomeBoardIds(elements, threadId)];
  context.publish(channels, commentsLoad({ comments: toCommentMap(copies, holder) }));
}
