import { BoardSection } from '#common/boards/boardConstants.ts';
import { ELEMENT_DELETE, ELEMENT_FORCE_LOAD } from '#common/elements/elementConstants.ts';
import type { ElementAcl, ElementLike } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias } from '#common/elements/utils/elementTypeUtils.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { isBlocked } from '#common/permissions/permissionUtil.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { parseElement, type StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { isNamedOn } from '../permissions/rights.ts';
import type { ChangeContext } from './elementChecks.ts';
import { getDescendants, getEndOfList, getOwnerId } from './elementWrites.ts';

const { FULL_ACCESS, READ_AND_FEEDBACK } = PERMISSION_VALUES;

/**
 * Names on the board itself who could open it by what it stood on. Whoever was named only on somebody else's board gets no
 * say in who else may come in, and comes along only if the owner was named there, too, or inherits the board. A link from
 * above ends there: nobody would know that it opens a board at somebody's home.
 */
function getAclAtHome(elements: ElementStore, board: StoredElement, ownerId: string, isInherited: boolean): ElementAcl {
  const isKnown = (each: ElementLike) => isInherited || isNamedOn(elements.get, getElementId(each) ?? '', ownerId);
  const entries = getPersonEntries(getGoverningBoards(elements.get, board.location?.parentId))
    .filter(({ aclId, board: namedOn }) => aclId !== ownerId && isKnown(namedOn))
    .map(({ aclId, value, board: namedOn }) => {
      const isOfOwner = getOwnerId(elements, getElementId(namedOn) ?? '') === ownerId;
      return [aclId, isBlocked(value) ? value : value & (isOfOwner ? FULL_ACCESS : READ_AND_FEEDBACK)];
    });
  return { ...Object.fromEntries(entries), ...board.acl };
}

/**
 * Puts a board that would go with what it lies in into the list of its owner's home, or where the owner has a shortcut to
 * it. Answers whether there is such a home.
 */
export function bringHome(
  {
    elements,
    users,
    chores,
    presence,
    publish,
  }: Pick<ChangeContext, 'elements' | 'users' | 'chores' | 'presence' | 'publish'>,
  board: StoredElement,
  ownerId: string | undefined,
  isInherited = false,
) {
  const homeId = users.get(ownerId ?? '')?.rootBoardId;
  if (!ownerId || !homeId) return false;

  const shortcut = elements
    .getRowsLinkingTo(board._id)
    .find((row) => isAlias(row.elementType) && row.boardId === homeId && row.state === 'PRESENT');
  const alias = shortcut && parseElement(shortcut);
  for (const each of alias ? [...getDescendants(elements, alias._id).toReversed(), alias] : []) {
    const { _id: id, elementType, location } = each;
    elements.save({ ...each, location: location && { ...location, section: BoardSection.DELETED } });
    publish([homeId], { type: ELEMENT_DELETE, id, elementType, location, timestamp: Date.now() });
  }

  const acl = getAclAtHome(elements, board, ownerId, isInherited);
  elements.save({ ...board, acl, location: alias?.location ?? getEndOfList(elements, homeId) }, { isOwed: true });
  // Some could edit it only by a link to the board around it.
  chores.noteClones([board._id]);
  for (const id of [homeId, ...elements.getBoardIdsWithin(board._id)]) {
    // Whoever had come by a link hears the board no more. Told to load it, they meet the refusal and its reason.
    const viewers = presence.getViewerIds(id).map(getPersonalUserChannel);
    publish([id, ...viewers], { type: ELEMENT_FORCE_LOAD, id });
  }
  return true;
}
