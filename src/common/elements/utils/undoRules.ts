// What an undo or redo leaves as others have made it. The window asks by what it has heard of them, so that nothing vanishes
// and returns; the service asks once more, by what is stored.

import type { CommentRecord } from '../../comments/commentModelUtil.ts';
import { isMergedText } from '../../documentEditor/merge/textBases.ts';
import { getDecidingEntries } from '../../permissions/boardSharing.ts';
import { getGoverningBoards } from '../../permissions/permissionResolver.ts';
import { canRead, isOwner } from '../../permissions/permissionUtil.ts';
import type { ElementChanges } from '../elementActionTypes.ts';
import type { ElementId, ElementLike, ElementLocation, MaybeElement } from '../elementModel.ts';
import type { ElementType } from '../elementTypes.ts';
import { TYPE } from './describeEdits.ts';
import { getBoardIdFromTrashId, isLocationInTrash } from './elementLocationUtils.ts';
import { getAcl, getContentKeys, getElementId, getElementType } from './elementPropertyUtils.ts';
import { isBoard } from './elementTypeUtils.ts';
import { isAsExpected } from './expectedElement.ts';
import { isAsCopied, isCommentAsCopied } from './handWork.ts';

/** The elements as they are now, in a store or a database. What is deleted is not among them. */
export type Ground = {
  get(id: ElementId): MaybeElement;
  getChildren(id: ElementId): readonly ElementLike[];
  getComments(threadId: ElementId): readonly CommentRecord[];
  /** The element, and all that it lies in. */
  getPath(id: ElementId): readonly ElementId[];
  /** Whether the element, or anything that it lies in, is deleted or in the trash. */
  isRemoved(id: ElementId): boolean;
};

/** What others have done to an element since the step. */
export type Since = {
  /** The fields that they have written. Nothing where that is not known. */
  written?: ReadonlySet<string>;
  /** Whether they are there, or have put something in. */
  hasOthers(): boolean;
};

/** An element does not go to a place where it would be lost. What comes out of the trash may still move within it. */
export function isPlaceGone(ground: Pick<Ground, 'get' | 'isRemoved'>, id: ElementId, location: ElementLocation) {
  const placeId = getBoardIdFromTrashId(location.parentId);
  return !ground.get(placeId) || (!isLocationInTrash(location) && ground.isRemoved(placeId) && !ground.isRemoved(id));
}

/** Somebody may have put the place to which an element would go into that very element. */
export const isInsideItself = (ground: Pick<Ground, 'getPath'>, id: ElementId, { parentId }: ElementLocation) =>
  ground.getPath(getBoardIdFromTrashId(parentId)).includes(id);

/** Whether all that lies in the element has come with it as a copy, and is still as it came. */
export const holdsOnlyCopies = (ground: Ground, rootId: ElementId, id = rootId): boolean =>
  ground.getComments(id).every((comment) => isCommentAsCopied(rootId, comment)) &&
  ground
    .getChildren(id)
    .every((child) => isAsCopied(rootId, child) && holdsOnlyCopies(ground, rootId, getElementId(child) ?? ''));

type Retype = {
  elementType: ElementType;
  changes?: ElementChanges;
  expected: { elementType?: ElementType; changes?: ElementChanges };
};

/** Whether others have for themselves a board that would become a list: they are on it, have worked there, or were invited. */
function isInhabited(board: MaybeElement, elementType: ElementType, { hasOthers }: Since) {
  if (!isBoard(board) || isBoard(elementType)) return false;
  return Object.values(getAcl(board) ?? {}).some((value) => canRead(value) && !isOwner(value)) || hasOthers();
}

/**
 * Whether an element can get its former type back. One type with the content of another would be neither, so all of it goes
 * back or nothing, but for texts: these are merged.
 */
export function isTypeHeld(element: MaybeElement, { elementType, changes = {}, expected }: Retype, since: Since) {
  const isHeld = (key: ReturnType<typeof getContentKeys>[number]) =>
    isMergedText(key, changes[key]) || (isAsExpected(element, expected.changes ?? {}, key) && !since.written?.has(key));
  const isOfType = getElementType(element) === expected.elementType && !since.written?.has(TYPE);
  return isOfType && getContentKeys(changes).every(isHeld) && !isInhabited(element, elementType, since);
}

/** The people and links that open an element, wherever the board's own trash may be. */
export const getReaderIds = (get: Ground['get'], id: ElementId): ReadonlySet<string> =>
  new Set(getDecidingEntries(getGoverningBoards(get, id)).flatMap(({ aclId, value }) => (canRead(value) ? aclId : [])));
