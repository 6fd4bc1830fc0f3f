import { compact } from 'es-toolkit';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getDecidingEntries } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { getLiveActivityChannel } from '#common/utils/socket/socketChannels.ts';
import { flag, lenient, optional, record, text, time } from '../../parsers.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { getPermission } from '../permissions/rights.ts';
import { type ActionContext, type ActionHandler, toChannels } from '../socket/actionHandler.ts';

const parseNavigation = record({
  newBoardId: optional(text),
  previousBoardId: optional(text),
  timestamp: lenient(time),
  persist: lenient(flag),
});

/** Whether a second person or a link has access to the board. */
function isShared(elements: ElementStore, boardId: string) {
  return getDecidingEntries(getGoverningBoards(elements.get, boardId)).filter(({ value }) => canRead(value)).length > 1;
}

/** Answers nothing for somebody who needs no link to read the board. */
function getFollowedLinkId({ elements, permissions, holder }: ActionContext, boardId: string) {
  if (canRead(getPermission(elements, { userId: holder.userId }, boardId))) return undefined;
  return getGoverningBoards(elements.get, boardId)
    .flatMap((board) => permissions.getActiveOnBoard(getElementId(board) ?? '') ?? [])
    .find((link) => holder.links?.some(({ aclId }) => aclId === link.aclId))?.id;
}

/** Opening the address of a closed board is no failed save: the user is then simply on no board. */
export const handleNavigate: ActionHandler = (action, context) => {
  const { elements, users, history, presence, holder, session } = context;
  const { userId } = session;
  const { newBoardId, previousBoardId, timestamp = Date.now(), persist } = parseNavigation(action);
  const permission = newBoardId ? getPermission(elements, holder, newBoardId) : 0;
  const boardId =
    newBoardId && canRead(permission) && isBoard(elements.getRow(newBoardId)?.elementType) ? newBoardId : null;

  const isAnonymous = users.get(userId)?.settings?.enableAnonymousViewing;
  if (boardId && persist) {
    users.update(userId, { lastViewedBoard: boardId });
    const previousView = history.getVisits(boardId).find((visit) => visit.userId === userId)?.lastView ?? 0;
    if (!isAnonymous) context.report({ kind: 'VIEW', boardId, previousView });
    history.recordView(userId, boardId, timestamp, getFollowedLinkId(context, boardId));
  }
  const released = presence.getHeldAlone(session);
  context.afterCommit(() => presence.navigate(session, boardId));

  // The people on both boards, the one that is left too, need not be contacts.
  const boardIds = isAnonymous ? [] : compact([boardId, presence.get(userId).currentBoardId]);
  const channels = [userId, ...boardIds.map(getLiveActivityChannel)];
  const arrival = boardId && {
    newBoardId: boardId,
    permission,
    activity: { isNewBoardShared: isShared(elements, boardId) },
  };

  return (receiver) => {
    if (!channels.some(receiver.hears)) return undefined;
    return {
      userId,
      timestamp,
      persist,
      ids: released.flatMap(([id, heldOn]) => (receiver.canRead(heldOn) ? id : [])),
      previousBoardId: previousBoardId && receiver.canRead(previousBoardId) ? previousBoardId : null,
      ...(arrival && receiver.canRead(arrival.newBoardId) ? arrival : { newBoardId: null }),
    };
  };
};

export const handleHeartbeat: ActionHandler = (_action, { session: { userId } }) => toChannels([userId], { userId });
