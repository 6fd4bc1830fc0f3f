import { difference, memoize, uniq } from 'es-toolkit';
import type { ElementId, ElementLike, ElementLocation } from '#common/elements/elementModel.ts';
import { getAcl, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { createEditorTest, getGoverningBoards, resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canEditPermissions, canSave, isOwner, isPublicAclId } from '#common/permissions/permissionUtil.ts';
import { getPath } from '../elementStore/elementPath.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { IN_ANY_STATE } from '../elementStore/frame.ts';
import { isNamedOn } from '../permissions/rights.ts';
import type { ChangeContext } from './elementChecks.ts';
import { getOwnerId, isOthersShared, noteEdit } from './elementWrites.ts';

/** Under this name the log keeps which boards a move has taken along, and from where: its sender may bring them back. */
const ORIGIN = 'origin';
type Origin = { around: string; boardIds: ElementId[] };

/** It is another board once it has been handed over. */
const nameBoard = ({ elements }: ChangeContext, board: ElementLike) =>
  `${getElementId(board)} ${getOwnerId(elements, getElementId(board) ?? '')}`;

/** For an element that has just left the board on which it lay at that location. */
export function noteOrigin(context: ChangeContext, { _id: id, location }: StoredElement) {
  const boardIds = context.elements.getBoardIdsWithin(id, IN_ANY_STATE);
  if (boardIds.length === 0) return;
  const around = getGoverningBoards(context.elements.get, location?.parentId).map((board) => nameBoard(context, board));
  const origin: Origin = { around: around.join(), boardIds };
  noteEdit(context, { id, fields: [ORIGIN], isWork: false }, { [ORIGIN]: origin });
}

/** Whether the sender has taken a board, by itself or with what it lies in, from where those boards were around it. */
function createReturnTest(context: ChangeContext, boards: ElementLike[]) {
  const names = boards.map((board) => nameBoard(context, board));
  const listTaken = memoize((id: ElementId) => {
    const origins = context.editLog.listNotedSinceOthers(id, context.session.userId, ORIGIN) as Origin[];
    return origins.flatMap(({ around, boardIds }) => (difference(names, around.split(',')).length > 0 ? [] : boardIds));
  });
  return (boardId: ElementId) => getPath(context.elements, boardId).some((id) => listTaken(id).includes(boardId));
}

const listEditors = (board: ElementLike) =>
  Object.entries(getAcl(board) ?? {}).flatMap(([id, value]) =>
    canEditPermissions(value) && !isOwner(value) && !isPublicAclId(id) ? id : [],
  );

/** The boards around the new place that name editors, but are not around the element where it has been. */
function listNewBoards({ elements }: ChangeContext, { location }: StoredElement, { parentId }: ElementLocation) {
  const formerIds = getGoverningBoards(elements.get, location?.parentId).map(getElementId);
  return getGoverningBoards(elements.get, parentId).filter(
    (board) => !formerIds.includes(getElementId(board)) && listEditors(board).length > 0,
  );
}

/**
 * Whether the move would make somebody an editor by name of a board that is taken along. Only those who are such editors
 * themselves, have made that board, or bring it back may do that: others could take boards to one that they have given to
 * the owner. That counts for deleted boards, too, since an undo brings them back.
 */
export function bringsNewEditors(context: ChangeContext, element: StoredElement, location: ElementLocation) {
  const { elements, holder } = context;
  if (!isContainerType(element) || location.parentId === element.location?.parentId) return false;
  const newBoards = listNewBoards(context, element, location);
  const newcomers = uniq(newBoards.flatMap(listEditors));
  if (newcomers.length === 0) return false;

  const getBefore = memoize(elements.get);
  const getAfter = (id: ElementId) => (id === element._id ? { ...element, location } : getBefore(id));
  const isGaining = (id: ElementId) => {
    const board = getBefore(id);
    const [wasEditor, isEditor] = [getBefore, getAfter].map((lookup) => createEditorTest(lookup, id));
    // A deleted one is brought back by whoever has deleted it.
    const senderIds = [holder.userId, board && isDeleted(board) && board.meta?.modifiedBy];
    if (senderIds.some((userId) => userId && (userId === board?.meta?.creator || wasEditor(userId)))) return false;
    return newcomers.some((userId) => isEditor(userId) && !wasEditor(userId));
  };
  const isReturning = createReturnTest(context, newBoards);
  return elements.getBoardIdsWithin(element._id, IN_ANY_STATE).some((id) => isGaining(id) && !isReturning(id));
}

/**
 * Whether the move would take a board to somebody else's place though others have let people in, who would be known there, or
 * have kept it from the sender's hands, whose people could edit it there. From their own place, everybody may take anything.
 */
export function takesSharedBoard(context: ChangeContext, element: StoredElement, location: ElementLocation) {
  const { elements, holder, session } = context;
  if (!isContainerType(element)) return false;
  const formerOwnerId = getOwnerId(elements, element.location?.parentId ?? '');
  if ([session.userId, getOwnerId(elements, location.parentId)].includes(formerOwnerId ?? '')) return false;
  return elements.getBoardIdsWithin(element._id, IN_ANY_STATE).some((id) => {
    const board = elements.get(id);
    if (!board) return false;
    // A trash around the board does not count: what lies in it is not shown to the people of the new place, either.
    if (!isDeleted(board) && !canSave(resolvePermission(elements.get, id, holder))) return true;
    return isOthersShared(context, board) && !isNamedOn(elements.get, id, session.userId);
  });
}
