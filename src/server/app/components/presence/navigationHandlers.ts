import { compact } from 'es-toolkit';
import { getAcl } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { getLiveActivityChannel } from '#common/utils/socket/socketChannels.ts';
import { flag, lenient, optional, record, text, time } from '../../parsers.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { getPermission } from '../permissions/rights.ts';
import { type ActionHandler, toChannels } from '../socket/actionHandler.ts';

const parseNavigation = record({
  newBoardId: optional(text),
  previousBoardId: optional(text),
  timestamp: lenient(time),
  persist: lenient(flag),
});

/** Whether a second person or a link has access to the board. */
function isShared(elements: ElementStore, boardId: string) {
  const acls = getGoverningBoards(elements.get, boardId).map(getAcl);
  const nearestEntries = new Map(acls.toReversed().flatMap((acl) => Object.entries(acl ?? {})));
  return [...nearestEntries.values()].filter(canRead).length > 1;
}

/** Opening the address of a closed board is no failed save: the user is then simply on no board. */
export const handleNavigate: ActionHandler = (action, context) => {
  const { elements, users, history, presence, holder, session } = context;
  const { userId } = session;
  const { newBoardId, previousBoardId, timestamp = Date.now(), persist } = parseNavigation(action);
  const permission = newBoardId ? getPermission(elements, holder, newBoardId) : 0;
  const boardId =
    newBoardId && canRead(permission) && isBoard(elements.getRow(newBoardId)?.elementType) ? newBoardId : null;

  if (boardId && persist) {
    users.update(userId, { lastViewedBoard: boardId });
    history.recordView(userId, boardId, timestamp);
  }
  context.afterCommit(() => presence.navigate(userId, boardId));

  const isAnonymous = users.get(userId)?.settings?.enableAnonymousViewing;
  // Those on the board that is left need not be contacts either.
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
      previousBoardId: previousBoardId && receiver.canRead(previousBoardId) ? previousBoardId : null,
      ...(arrival && receiver.canRead(arrival.newBoardId) ? arrival : { newBoardId: null }),
    };
  };
};

export const handleHeartbeat: ActionHandler = (_action, { session: { userId } }) => toChannels([userId], { userId });
