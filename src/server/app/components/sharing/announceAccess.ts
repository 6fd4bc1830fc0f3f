import { ELEMENT_FORCE_LOAD, ELEMENT_UPDATE_ACL } from '#common/elements/elementConstants.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { getHomeBoardIds } from '../elementChanges/audience.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { getVisibleAcl } from '../permissions/rights.ts';
import type { Receiver } from '../socket/receiver.ts';

/** Rights are handed down, so those on the boards inside need the news too, and the board's people wherever they are. */
function getChannels(elements: ElementStore, boardId: string) {
  const people = getPersonEntries(getGoverningBoards(elements.get, boardId));
  return [
    ...getHomeBoardIds(elements, boardId),
    ...elements.getBoardIdsWithin(boardId),
    ...people.map(({ aclId }) => getPersonalUserChannel(aclId)),
  ];
}

/** Sends an action about a board's access to those of its readers who need it. */
export function announceToReaders(
  { elements, publisher }: ServiceContext,
  boardId: string,
  getAction: (receiver: Receiver) => Record<string, unknown>,
) {
  const channels = getChannels(elements, boardId);
  publisher.announce((receiver) =>
    channels.some(receiver.hears) && receiver.canRead(boardId) ? getAction(receiver) : undefined,
  );
}

export function announceAcl(context: ServiceContext, id: string) {
  const board = context.elements.get(id);
  if (!board) return;
  announceToReaders(context, id, ({ getReader }) => ({
    type: ELEMENT_UPDATE_ACL,
    id,
    acl: getVisibleAcl(getReader(), board),
    timestamp: Date.now(),
  }));
}

/** Who has lost the board in view hears nothing more of it. Told to load it, they meet the refusal and its reason. */
export function turnAwayFormerReaders({ elements, publisher }: ServiceContext, boardId: string) {
  for (const id of elements.getBoardIdsWithin(boardId)) {
    const channels = publisher.getViewerIds(id).map(getPersonalUserChannel);
    if (channels.length === 0) continue;
    publisher.announce((receiver) =>
      channels.some(receiver.hears) && !receiver.canRead(id) ? { type: ELEMENT_FORCE_LOAD, id } : undefined,
    );
  }
}
