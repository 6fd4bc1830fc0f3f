import { difference } from 'es-toolkit';
import type { ElementId, ElementLocation } from '#common/elements/elementModel.ts';
import { getAcl, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { getGoverningBoards, isEditorByName } from '#common/permissions/permissionResolver.ts';
import { canEditPermissions, isOwner, isPublicAclId } from '#common/permissions/permissionUtil.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { ChangeContext } from './elementChecks.ts';
import { getOwnerId, noteEdit } from './elementWrites.ts';

/** Under this name the log keeps which boards a move has taken along, and from where: its sender may bring them back. */
const ORIGIN = 'origin';
type Origin = { around: string; boardIds: ElementId[] };

/** The boards around a place, with their owners: it is another place once one of them has been moved or handed over. */
const getSurroundings = ({ elements }: ChangeContext, parentId: ElementId | undefined) =>
  getGoverningBoards(elements.get, parentId)
    .map((board) => getElementId(board) ?? '')
    .map((id) => `${id} ${getOwnerId(elements, id)}`)
    .join();

/** For an element that has just left the board on which it lay at that location. */
export function noteOrigin(context: ChangeContext, { _id: id, location }: StoredElement) {
  const boardIds = context.elements.getBoardIdsWithin(id);
  if (boardIds.length === 0) return;
  const origin: Origin = { around: getSurroundings(context, location?.parentId), boardIds };
  noteEdit(context, { id, fields: [ORIGIN], isWork: false }, { [ORIGIN]: origin });
}

function listReturning(context: ChangeContext, id: ElementId, parentId: ElementId) {
  const around = getSurroundings(context, parentId);
  const origins = context.editLog.listNotedSinceOthers(id, context.session.userId, ORIGIN) as Origin[];
  return origins.flatMap((origin) => (origin.around === around ? origin.boardIds : []));
}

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
 * themselves, have made that board, or bring it back may do that: others could take boards to one that they have given to
 * the owner.
 */
export function bringsNewEditors(context: ChangeContext, element: StoredElement, location: ElementLocation) {
  const { elements, holder } = context;
  if (!isContainerType(element) || location.parentId === element.location?.parentId) return false;
  const newcomers = listNewcomers(context, element, location);
  if (newcomers.length === 0) return false;

  const getAfter = (id: ElementId) => (id === element._id ? { ...element, location } : elements.get(id));
  const gaining = elements
    .getBoardIdsWithin(element._id)
    .filter(
      (id) =>
        elements.get(id)?.meta?.creator !== holder.userId &&
        !isEditorByName(elements.get, id, holder.userId) &&
        newcomers.some((userId) => !isEditorByName(elements.get, id, userId) && isEditorByName(getAfter, id, userId)),
    );
  return gaining.length > 0 && difference(gaining, listReturning(context, element._id, location.parentId)).length > 0;
}
