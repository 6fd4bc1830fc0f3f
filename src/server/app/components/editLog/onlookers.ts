import { intersection, isEqual, uniq } from 'es-toolkit';
import type { ElementId } from '#common/elements/elementModel.ts';
import {
  getBoardIdFromTrashId,
  isElementInTrashSection,
  isTrashId,
} from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId, getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { elementIsInterestingForTrash } from '#common/elements/utils/elementTrashUtils.ts';
import { getDecidingEntries } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards, isEditorByName, type PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { canRead, canWrite, isPublicAclId } from '#common/permissions/permissionUtil.ts';
import type { Stores } from '../../serviceContext.ts';
import { getPath } from '../elementStore/elementPath.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';

type Contents = Pick<Stores, 'elements' | 'comments'>;

/** Whether a trash shows the element. */
export const isListedInTrash = ({ elements, comments }: Contents, element: StoredElement) =>
  elementIsInterestingForTrash(element, {
    get hasChildren() {
      return elements.getChildren(element._id).length > 0;
    },
    get hasComments() {
      return comments.getOfThread(element._id).some((comment) => !comment.isDeleted);
    },
  });

/** Whether the board's trash is open to the user: to its editors by name, and to who has put the element there. */
export const isTrashOpenTo = (
  { get }: Pick<Stores['elements'], 'get'>,
  element: StoredElement,
  userId: PermissionHolder['userId'],
) => getPosition(element)?.addedBy === userId || isEditorByName(get, getParentId(element), userId);

/** The people and links to whom a place shows what lies there. A trash does so to whoever edits its board by name. */
function getPlace(elements: Stores['elements'], parentId: ElementId): { ids: string[]; isTrash: boolean } {
  const id = getBoardIdFromTrashId(parentId);
  const entries = getDecidingEntries(getGoverningBoards(elements.get, id));
  const isShownTo = ({ aclId, value }: (typeof entries)[number]) =>
    id === parentId ? canRead(value) : canWrite(value) && !isPublicAclId(aclId);
  const ids = entries.filter(isShownTo).map(({ aclId }) => aclId);
  const above = getPath(elements, id).flatMap((each) => elements.get(each) ?? []);
  const trashId = above.find(isElementInTrashSection)?.location?.parentId;
  if (!trashId) return { ids, isTrash: id !== parentId };
  return { ids: intersection(ids, getPlace(elements, trashId).ids), isTrash: true };
}

/**
 * To whom the element is shown where it lies, and to whom it would be elsewhere. Nothing where that is the same. Whoever is
 * named on a board takes that right along, but not into a trash.
 */
export function compareOnlookers(stores: Contents, element: StoredElement, parentId: ElementId) {
  const { elements } = stores;
  const formerId = element.location?.parentId;
  if (!formerId || isDeleted(element)) return { before: [], after: getPlace(elements, parentId).ids };
  const places = [formerId, parentId].map((id) => ({ ...getPlace(elements, id), isListed: isTrashId(id) }));
  const [from, to] = places;
  if (from.isTrash === to.isTrash && isEqual(new Set(from.ids), new Set(to.ids))) return undefined;

  const named = elements.getNamedWithin(element._id);
  const [before, after] = places.map(({ ids, isTrash, isListed }) => {
    if (isListed && !isListedInTrash(stores, element)) return [];
    return isTrash ? ids : uniq([...ids, ...named]);
  });
  return isEqual(new Set(before), new Set(after)) ? undefined : { before, after };
}
