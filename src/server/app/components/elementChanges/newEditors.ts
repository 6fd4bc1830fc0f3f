import type { ElementId, ElementLocation } from '#common/elements/elementModel.ts';
import { getAcl, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { getGoverningBoards, isEditorByName } from '#common/permissions/permissionResolver.ts';
import { canEditPermissions, isOwner, isPublicAclId } from '#common/permissions/permissionUtil.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { ChangeContext } from './elementChecks.ts';

/** The people who edit the new place by name, but are not named where the element has been. */
function listNewcomers({ elements }: ChangeContext, { location }: StoredElement, { parentId }: ElementLocation) {
  const formerIds = getGoverningBoards(elements.get, location?.parentId).map(getElementId);
  return getGoverningBoards(elements.get, parentId)
    .filter((board) => !formerIds.includes(getElementId(board)))
    .flatMap((board) => Object.entries(getAcl(board) ?? {}))
    .filter(([id, value]) => canEditPermissions(value) && !isOwner(value) && !isPublicAclId(id))
    .map(([id]) => id);
}

/**
 * Whether the move would make somebody an editor by name of a board that is taken along. Only those who are such editors
 * themselves, or have made that board, may do that: others could take boards to one that they have given to the owner.
 */
export function bringsNewEditors(context: ChangeContext, element: StoredElement, location: ElementLocation) {
  const { elements, session } = context;
  if (!isContainerType(element) || location.parentId === element.location?.parentId) return false;
  const newcomers = listNewcomers(context, element, location);
  if (newcomers.length === 0) return false;

  const getAfter = (id: ElementId) => (id === element._id ? { ...element, location } : elements.get(id));
  return elements
    .getBoardIdsWithin(element._id)
    .some(
      (id) =>
        elements.get(id)?.meta?.creator !== session.userId &&
        !isEditorByName(elements.get, id, session.userId) &&
        newcomers.some((userId) => !isEditorByName(elements.get, id, userId) && isEditorByName(getAfter, id, userId)),
    );
}
