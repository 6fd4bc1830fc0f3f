import { memoize } from 'es-toolkit';
import type { ElementId, ElementLike, ImQVElementMap, MaybeElement } from '../elements/elementModel.ts';
import { getBoardIdFromTrashId } from '../elements/utils/elementLocationUtils.ts';
import { getAcl, getContentField, getParentId } from '../elements/utils/elementPropertyUtils.ts';
import { isBoard } from '../elements/utils/elementTypeUtils.ts';
import { ACCESS_BITS } from './permissionBitsConstants.ts';
import { canEditPermissions, canRead, isBlocked, isOwner } from './permissionUtil.ts';

/** Finds an element in the store or in the database. */
type ElementLookup = (id: ElementId) => MaybeElement;

/** A grant that is held through a valid permission token. */
export type HeldLink = {
  aclId: string;
  /** Whether the link has a password, and the token does not prove the present one. */
  isLocked?: boolean;
};

/** Whose rights are asked for. A guest has no `userId`. */
export type PermissionHolder = { userId?: string | null; links?: readonly HeldLink[] };

/**
 * The boards whose access lists count for an element, nearest first; the element itself when it is a board.
 * The walk ends at a root, at a parent that the lookup does not know, or where it would repeat itself.
 */
export function getGoverningBoards(lookup: ElementLookup, elementId: ElementId | null | undefined): ElementLike[] {
  const boards: ElementLike[] = [];
  const visited = new Set<ElementId>();

  for (let nextId = elementId; nextId; ) {
    const id = getBoardIdFromTrashId(nextId);
    const element = visited.has(id) ? undefined : lookup(id);
    if (!element) break;

    visited.add(id);
    if (isBoard(element)) boards.push(element);
    nextId = getParentId(element);
  }
  return boards;
}

const getEntry = (board: MaybeElement, aclId: string) => getAcl(board)?.[aclId];
const findDecidingBoard = (boards: ElementLike[], aclId: string) =>
  boards.find((board) => typeof getEntry(board, aclId) === 'number');

const hasOwnerEntry = (board: ElementLike) => Object.values(getAcl(board) ?? {}).some(isOwner);
const isPublicTemplate = (board: ElementLike) => Boolean(getContentField(board, 'isPublicTemplate'));

function getUserValue(boards: ElementLike[], userId: string) {
  const board = findDecidingBoard(boards, userId);
  const entry = getEntry(board, userId) ?? 0;
  if (isBlocked(entry)) return entry;

  // Somebody else's board inside one's own can be edited, but is not owned.
  const value = board === boards.find(hasOwnerEntry) ? entry : entry & ~ACCESS_BITS.OWNER;
  return boards.some(isPublicTemplate) ? value | ACCESS_BITS.READ : value;
}

const findOwnerId = (boards: ElementLike[]) =>
  Object.entries(getAcl(boards.find(hasOwnerEntry)) ?? {}).find(([, value]) => isOwner(value))?.[0];

type MaybeId = string | null | undefined;

/** `isEditorByName` for any number of users: whatever does not depend on them is worked out once. */
export function createEditorTest(lookup: ElementLookup, boardId: MaybeId) {
  const boards = getGoverningBoards(lookup, boardId);
  const getOwnerId = memoize((index: number) => findOwnerId(boards.slice(index)));
  return (userId: MaybeId) =>
    !!userId &&
    boards.some((board, index) => canEditPermissions(getEntry(board, userId)) && getOwnerId(index) === getOwnerId(0)) &&
    canEditPermissions(getUserValue(boards, userId));
}

/**
 * These decide who else may open the board. They are named on it, or on one around it that has the same owner. A link does
 * not name anybody, nor does a board of one's own to which somebody else's was taken.
 */
export const isEditorByName = (lookup: ElementLookup, boardId: MaybeId, userId: MaybeId) =>
  createEditorTest(lookup, boardId)(userId);

function getLinkValue(boards: ElementLike[], { aclId }: HeldLink) {
  const entry = getEntry(findDecidingBoard(boards, aclId), aclId) ?? 0;
  // A blocked link gives nothing, but takes nothing from the holder's other rights.
  return isBlocked(entry) ? 0 : entry & ~ACCESS_BITS.OWNER;
}

/** The permission value held on an element: 0 without any right, negative for a blocked user. */
export function resolvePermission(
  lookup: ElementLookup,
  elementId: ElementId | null | undefined,
  { userId, links = [] }: PermissionHolder,
): number {
  const boards = getGoverningBoards(lookup, elementId);
  const userValue = userId ? getUserValue(boards, userId) : 0;
  if (isBlocked(userValue)) return userValue;

  return links.reduce((value, link) => (link.isLocked ? value : value | getLinkValue(boards, link)), userValue);
}

/** Whether only the password of a link stands between the holder and reading the element. */
export function isPasswordRequired(lookup: ElementLookup, elementId: ElementId, holder: PermissionHolder) {
  const unlockedLinks = holder.links?.map(({ aclId }) => ({ aclId }));
  return (
    !canRead(resolvePermission(lookup, elementId, holder)) &&
    canRead(resolvePermission(lookup, elementId, { ...holder, links: unlockedLinks }))
  );
}

/** `resolvePermission` over the store's element map. */
export const getUserPermissionsForElement = (
  elements: ImQVElementMap,
  elementId: ElementId | null | undefined,
  holder: PermissionHolder,
) => resolvePermission((id) => elements.get(id), elementId, holder);
