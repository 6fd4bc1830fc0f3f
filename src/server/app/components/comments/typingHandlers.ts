import { isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { canGiveFeedback } from '#common/permissions/permissionUtil.ts';
import { getLiveActivityChannel } from '#common/utils/socket/socketChannels.ts';
import { text } from '../../parsers.ts';
import { getPermission } from '../permissions/rights.ts';
import { type ActionHandler, toChannels } from '../socket/actionHandler.ts';

/** A ping that is out of place is dropped: it is worth neither a wait nor a notice. */
export const handleTypingPing: ActionHandler = (action, { elements, holder, presence, session, afterCommit }) => {
  const threadId = text(action.threadId);
  const { boardId, elementType } = elements.getRow(threadId) ?? {};
  if (!boardId || !isCommentThread(elementType) || !canGiveFeedback(getPermission(elements, holder, threadId))) {
    return undefined;
  }
  afterCommit(() => presence.startTyping(session.userId, threadId, boardId));
  return toChannels([getLiveActivityChannel(boardId)], { threadId });
};

/** The end of typing is told where the ping was: the thread may have left that board since. */
export const handleTypingStop: ActionHandler = (action, { presence, session, afterCommit }) => {
  const threadId = text(action.threadId);
  const boardId = presence.getTypingBoardId(session.userId, threadId);
  afterCommit(() => presence.stopTyping(session.userId, threadId));
  return boardId ? toChannels([getLiveActivityChannel(boardId)], { threadId }) : undefined;
};
