import { memoize } from 'es-toolkit';
import type { ElementAcl, ElementId } from '#common/elements/elementModel.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getAcl, getElementId, getParentId, getPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { validateElementTypeSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import {
  getGoverningBoards,
  isEditorByName,
  type PermissionHolder,
  resolvePermission,
} from '#common/permissions/permissionResolver.ts';
import { canGiveFeedback, canRead, canSave, hasPermission } from '#common/permissions/permissionUtil.ts';
import { forbidden } from '../../http/refusals.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';

/** What rights are read from. */
type ElementLookups = Pick<ElementStore, 'get' | 'getRow' | 'getNearestBoardId'>;

/** A right from above reaches into a trash only for those who could take the element out again. */
function resolveUpToTrash(lookup: ElementStore['get'], elementId: ElementId | undefined, holder: PermissionHolder) {
  const value = resolvePermission(lookup, elementId, holder);
  if (!canRead(value) || canSave(value)) return value;

  function lookupUpToTrash(id: ElementId) {
    const element = lookup(id);
    const isOutOfReach =
      element && isElementInTrashSection(element) && !validateElementTypeSavePermission(value, element);
    return isOutOfReach ? { ...element, location: undefined } : element;
  }
  return resolvePermission(lookupUpToTrash, elementId, holder);
}

/** The value held on an element: that of its nearest board, which for a board is the board itself. */
export function getPermission(elements: ElementLookups, holder: PermissionHolder, elementId: ElementId) {
  const isInTrash = elements.getRow(elementId)?.state === 'TRASHED';
  return resolveUpToTrash(elements.get, isInTrash ? elementId : elements.getNearestBoardId(elementId), holder);
}

/** Refuses unless every one of the bits is held. Nobody holds anything on an unknown element. */
export function requirePermission(
  elements: ElementStore,
  holder: PermissionHolder,
  elementId: ElementId,
  bits: number,
) {
  if (hasPermission(bits, getPermission(elements, holder, elementId))) return;
  throw forbidden();
}

export const liesOnOrUnder = (lookup: ElementStore['get'], elementId: ElementId, boardId: ElementId) =>
  getGoverningBoards(lookup, elementId).some((board) => getElementId(board) === boardId);

/** The value held, where what others have thrown away stays between the editors by name, whatever else people may edit. */
export function resolveUpToOthersTrash(lookup: ElementStore['get'], elementId: ElementId, holder: PermissionHolder) {
  let isInTrash = false;
  function lookupAndNote(id: ElementId) {
    const element = lookup(id);
    isInTrash ||= isElementInTrashSection(element);
    return element;
  }
  const value = resolveUpToTrash(lookupAndNote, elementId, holder);
  if (!canSave(value) || !isInTrash) return value;

  function lookupUpToOthersTrash(id: ElementId) {
    const element = lookup(id);
    if (!element || !isElementInTrashSection(element)) return element;
    const isOwn = !!holder.userId && getPosition(element)?.addedBy === holder.userId;
    const isOpen = isOwn || isEditorByName(lookup, getParentId(element), holder.userId);
    return isOpen ? element : { ...element, location: undefined };
  }
  return resolvePermission(lookupUpToOthersTrash, elementId, holder);
}

const mayRead = (lookup: ElementStore['get'], elementId: ElementId, holder: PermissionHolder) =>
  canRead(resolveUpToOthersTrash(lookup, elementId, holder));

/** For what hands an element's content out. */
export function requireReadRight(elements: ElementStore, holder: PermissionHolder, elementId: ElementId) {
  if (!mayRead(elements.get, elementId, holder)) throw forbidden();
}

/** One holder's view of the elements, for the span of one read: it looks each element up only once. */
export function createReader(elements: Pick<ElementStore, 'get'>, holder: PermissionHolder) {
  const lookup = memoize(elements.get);
  const mayReadEach = memoize((id: ElementId) => mayRead(lookup, id, holder));
  const getValueOn = memoize((boardId: ElementId) => resolvePermission(lookup, boardId, holder));

  const isEditor = memoize((boardId: ElementId) => isEditorByName(lookup, boardId, holder.userId));

  /** A trash can hold tens of thousands of elements. All are open to an editor by name and none to a reader. */
  function canReadTrashed(id: ElementId, boardId: ElementId) {
    const value = getValueOn(boardId);
    if (!canRead(value)) return false;
    if (canSave(value)) return isEditor(boardId) || mayReadEach(id);
    return canGiveFeedback(value) && mayReadEach(id);
  }

  return {
    holder,
    lookup,
    canRead: mayReadEach,
    /** For what is no board itself. */
    canReadTrashed,
  };
}

export type Reader = ReturnType<typeof createReader>;

/**
 * Whether the user may read the board by an entry of their own, there or above. Who holds it only by a link must not
 * learn who else does, so whatever names its people asks this first.
 */
export function isNamedOn(lookup: ElementStore['get'], boardId: ElementId, userId: string | null | undefined) {
  const entries = getGoverningBoards(lookup, boardId).map((board) => getAcl(board)?.[userId ?? '']);
  return canRead(entries.find((value) => value !== undefined) ?? 0);
}

export function getVisibleAcl({ holder, lookup }: Reader, { _id, acl = {} }: StoredElement): ElementAcl {
  const { userId, links = [] } = holder;
  if (isNamedOn(lookup, _id, userId)) return acl;
  return Object.fromEntries(Object.entries(acl).filter(([id]) => links.some(({ aclId }) => aclId === id)));
}
