import type { ElementDuplication } from '#common/api/elementsApi.ts';
import type { ElementId, ElementLocation } from '#common/elements/elementModel.ts';
import { toDuplicateContent } from '#common/elements/utils/elementCopyUtils.ts';
import {
  getBoardIdFromTrashId,
  isElementInTrashSection,
  isLocationInTrash,
} from '#common/elements/utils/elementLocationUtils.ts';
import { sortByScoreProperty } from '#common/elements/utils/elementSortUtils.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isBoard, isClone, isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { getCopyMark, getHandWork } from '#common/elements/utils/handWork.ts';
import { canRead, canSave } from '#common/permissions/permissionUtil.ts';
import { badRequest } from '../../http/refusals.ts';
import { toPlainCopy } from '../clones/detachClones.ts';
import { refreshOriginalsOf } from '../clones/hasClones.ts';
import { copyComments } from '../comments/copyComments.ts';
import { requireFreeId } from '../elementChanges/createAndDelete.ts';
import {
  type ChangeContext,
  findElement,
  requireBits,
  requirePlace,
  requireRoomInside,
} from '../elementChanges/elementChecks.ts';
import { getDescendants, noteEdit, saveNew } from '../elementChanges/elementWrites.ts';
import { requireRoomForCopies } from '../elementStore/dailyRoom.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { getPermission, requireReadRight } from '../permissions/rights.ts';

type CopyRequest = Omit<ElementDuplication, 'elementType'>;

/** Copying is one transaction, during which the service answers nobody else. */
export const MAX_COPIES = 10_000;
/** In bytes. Nobody fills a board like that by hand, and more would take seconds to copy. */
const MAX_COPIED_LENGTH = 50e6;
const tooMuch = () => badRequest('That is too much to copy at once.', 413);

type Copy = { source: StoredElement; id: ElementId; location: ElementLocation };
type CopyIds = Pick<ReadonlyMap<ElementId, ElementId>, 'get' | 'has'>;

/** The copy of the original itself; none when the target exists and only takes the contents. */
function planTarget(context: ChangeContext, original: StoredElement, request: CopyRequest): Copy[] {
  const { elements } = context;
  const { newElementId: id, newElementLocation } = request;
  const { elementType } = original;
  const target = elements.get(id);

  if (target) {
    requireBits(context, id, getRequiredSavePermission(elementType));
    if (target.elementType !== elementType || isDeleted(target))
      throw badRequest('The copy cannot take these contents.');
    return [];
  }
  requireFreeId(context, id);
  requireBits(context, newElementLocation.parentId, getRequiredSavePermission(elementType));
  return [{ source: original, id, location: requirePlace(context, { _id: id, elementType }, newElementLocation) }];
}

/** Whether the asker may have copies, and not too many: to read them takes a hundred times as long as to count them. */
function requireCopyable({ elements, holder }: ChangeContext, requests: readonly CopyRequest[]) {
  let [count, length] = [0, 0];
  for (const { originalElementId, newElementLocation } of requests) {
    requireReadRight(elements, holder, originalElementId);
    // No hand can do so, and nobody would see how much gathers there.
    if (isLocationInTrash(newElementLocation)) throw badRequest('Nothing can be copied into a trash.');
    const shown = elements.measureShownWithin(originalElementId, MAX_COPIES - count);
    count += 1 + shown.count;
    length += shown.length;
    if (count > MAX_COPIES || length > MAX_COPIED_LENGTH) throw tooMuch();
  }
}

/** The copies to make, parents first. The trash stays behind, and so do boards that are closed to the asker. */
function planCopies(context: ChangeContext, request: CopyRequest) {
  const { elements, holder, ids } = context;
  const original = elements.get(request.originalElementId);
  if (!original || isDeleted(original)) throw badRequest('The original has been deleted.');

  const isCopied = (element: StoredElement) =>
    !isElementInTrashSection(element) && (!isBoard(element) || canRead(getPermission(elements, holder, element._id)));

  const namedIds = new Map(request.descendants?.map((each) => [each.originalElementId, each.newElementId]));
  for (const id of namedIds.values()) requireFreeId(context, id);

  const parentId = elements.get(request.newElementId) ? request.newElementId : request.newElementLocation.parentId;
  requireRoomInside(elements, findElement(elements, getBoardIdFromTrashId(parentId)), original._id);

  const copies = planTarget(context, original, request);
  const copyIds = new Map([[original._id, request.newElementId]]);
  const sources = getDescendants(elements, original._id, isCopied);
  // Where two people have inserted at one place of a list, the ids alone decide on the order.
  for (const { _id } of sources.toSorted(sortByScoreProperty))
    copyIds.set(_id, namedIds.get(_id) ?? ids.nextElementId());
  for (const source of sources) {
    const id = copyIds.get(source._id);
    const parentId = source.location && copyIds.get(source.location.parentId);
    if (source.location && id && parentId) copies.push({ source, id, location: { ...source.location, parentId } });
  }
  return { copies, copyIds, rootId: request.newElementId };
}

/** A clone is a right to change its original. Who lacks that right gets a plain copy of what the clone shows. */
function detachForeignClone({ elements, holder }: ChangeContext, source: StoredElement, copyIds: CopyIds) {
  const originalId = isClone(source) ? source.content?.linkTo : undefined;
  if (!originalId || copyIds.has(originalId) || canSave(getPermission(elements, holder, originalId))) return source;

  const original = elements.get(originalId);
  return original && !isDeleted(original) && !isClone(original) ? toPlainCopy(source, original) : undefined;
}

function saveCopy(context: ChangeContext, { source, id, location }: Copy, copyIds: CopyIds, rootId: ElementId) {
  const shape = detachForeignClone(context, source, copyIds);
  // What is attached to a clone that shows nothing stays behind with it.
  if (!shape || !context.elements.getNearestBoardId(location.parentId)) return [];

  const { elementType } = shape;
  const content = {
    ...toDuplicateContent(shape.content ?? {}, copyIds),
    ...(isCommentThread(elementType) && { threadId: id }),
  };
  const copyMark = getCopyMark(rootId, getHandWork({ elementType, content }));
  return [saveNew(context, { _id: id, elementType, location, content }, { copyMark })];
}

/** Answers the new elements, parents first. Everything is planned before the first write: a board may be copied into itself. */
export function duplicateElements(context: ChangeContext, requests: readonly CopyRequest[]): StoredElement[] {
  const named = requests.flatMap((request) => [request, ...(request.descendants ?? [])]);
  if (named.length > MAX_COPIES) throw tooMuch();
  if (new Set(named.map(({ newElementId }) => newElementId)).size < named.length) {
    throw badRequest('Each copy needs an id of its own.');
  }
  requireRoomForCopies(context.db, context.session.userId);
  requireCopyable(context, requests);
  const plans = requests.map((request) => planCopies(context, request));
  const anyCopyIds = new Map(plans.flatMap(({ copyIds }) => [...copyIds]));

  const created = plans.flatMap(({ copies, copyIds, rootId }) => {
    // An original that is copied twice is followed to the copy in the same branch.
    const followedIds: CopyIds = {
      get: (id) => copyIds.get(id) ?? anyCopyIds.get(id),
      has: (id) => anyCopyIds.has(id),
    };
    return copies.flatMap((copy) => saveCopy(context, copy, followedIds, rootId));
  });
  for (const { copyIds, rootId } of plans)
    for (const [originalId, threadId] of copyIds) copyComments(context, { originalId, threadId, rootId });
  for (const { newElementId: id } of requests) noteEdit(context, { id, fields: [], isWork: true });
  refreshOriginalsOf(context, created);
  return created;
}
