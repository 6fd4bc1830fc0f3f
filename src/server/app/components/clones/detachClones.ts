import { omit, partition, sortBy } from 'es-toolkit';
import { ELEMENT_FORCE_LOAD } from '#common/elements/elementConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { toCloneContent, toDuplicateContent } from '#common/elements/utils/elementCopyUtils.ts';
import { isBoard, isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { createServerVersionId } from '#common/elements/utils/elementVersionComparisonUtils.ts';
import { getCopyMark, getHandWork, isAsCopied } from '#common/elements/utils/handWork.ts';
import { canSave, isBlocked } from '#common/permissions/permissionUtil.ts';
import { couldEdit } from '../elementChanges/deletedContents.ts';
import type { ChangeContext } from '../elementChanges/elementChecks.ts';
import { getContainingBoardId, getDescendants, getOwnerId } from '../elementChanges/elementWrites.ts';
import { type ElementStore, isDeleted, parseElement, type StoredElement } from '../elementStore/elementStore.ts';
import { getPermission } from '../permissions/rights.ts';
import { getCloneRows, isInUse } from './cloneRows.ts';
import { refreshHasClones } from './hasClones.ts';

type DetachContext = Pick<ChangeContext, 'elements' | 'publish'>;

/** What a clone shows, as an element of its own. */
export const toPlainCopy = (clone: StoredElement, original: StoredElement) => ({
  elementType: original.elementType,
  content: { ...original.content, ...omit(clone.content ?? {}, ['linkTo']) },
});

type Pair = { clone: StoredElement; original: StoredElement };

/**
 * Whether the owner of the clone's board may change the original, or else whoever answers for the clone, unless that
 * owner was removed.
 */
function isVouchedFor(elements: ElementStore, { clone: { _id, meta }, original }: Pair) {
  const getValue = (userId?: string) => getPermission(elements, { userId }, original._id);
  const ownersValue = getValue(getOwnerId(elements, _id));
  return canSave(ownersValue) || (!isBlocked(ownersValue) && canSave(getValue(meta?.vouchedBy ?? meta?.creator)));
}

function saveReplaced({ elements }: DetachContext, clone: StoredElement, changes: Partial<StoredElement>) {
  const meta = { ...clone.meta, versionId: createServerVersionId(clone.meta?.versionId) };
  // A right ends also where its clone stands on a full board.
  elements.save({ ...clone, ...changes, meta }, { isOwed: true });
}

export function reloadBoardsOf({ elements, publish }: DetachContext, clones: StoredElement[]) {
  for (const id of new Set(clones.map(({ _id }) => getContainingBoardId(elements, _id)))) {
    publish([id], { type: ELEMENT_FORCE_LOAD, id });
  }
}

/** The mark tells whether anybody has written in the copy by the time that its original comes back. */
function makePlain(context: DetachContext, { clone, original }: Pair) {
  const { elementType, content: shown } = toPlainCopy(clone, original);
  const content = toDuplicateContent(shown, new Map());
  const copyMark = getCopyMark(original._id, getHandWork({ elementType, content }));
  saveReplaced(context, { ...clone, meta: { ...clone.meta, copyMark } }, { elementType, content });
}

function detach(context: DetachContext, pairs: Pair[]) {
  for (const pair of pairs) makePlain(context, pair);
  for (const { original } of pairs) refreshHasClones(context, original._id);
  reloadBoardsOf(
    context,
    pairs.map(({ clone }) => clone),
  );
}

/**
 * The clones of a deleted element would show nothing any more. One of them becomes the original of the others: one in
 * use before one in the trash, and one of the same owner, so that the owner's others stay in step with it.
 */
export function passOnDeletedOriginals(context: DetachContext, deleted: readonly StoredElement[]) {
  const { elements } = context;
  const changed = deleted.flatMap(({ _id }) => {
    const rows = sortBy(getCloneRows(elements, _id), [
      (row) => !isInUse(elements, row),
      ({ id }) => getOwnerId(elements, id) !== getOwnerId(elements, _id),
    ]);
    const [heir, ...others] = rows.map(parseElement);
    const original = heir && elements.get(_id);
    if (!original) return [];

    makePlain(context, { clone: heir, original });
    for (const clone of others) saveReplaced(context, clone, { content: { ...clone.content, linkTo: heir._id } });
    // An undo of the deletion brings the original back without clones.
    saveReplaced(context, original, { content: { ...original.content, hasClones: false } });
    refreshHasClones(context, heir._id);
    detachUnvouchedClones(context, heir._id);
    return [heir, ...others];
  });
  reloadBoardsOf(context, changed);
}

/** For a clone that has just been made: its original can have been deleted a moment before. */
export function passOnDeletedOriginalOf(context: ChangeContext, clone: StoredElement) {
  const original = isClone(clone) ? context.elements.get(clone.content?.linkTo ?? '') : undefined;
  if (original && isDeleted(original) && couldEdit(context, original._id)) passOnDeletedOriginals(context, [original]);
}

function findUnvouchedPair({ elements }: DetachContext, clone: StoredElement): Pair | undefined {
  const original = isClone(clone) ? elements.get(clone.content?.linkTo ?? '') : undefined;
  return original && !isVouchedFor(elements, { clone, original }) ? { clone, original } : undefined;
}

/**
 * A clone is a way to read and change its original, and would stay one for somebody who has lost the element or what
 * lies in it. Theirs become plain copies; where one of the two is deleted too, since an undo could bring it back.
 * Answers them with their originals.
 */
export function detachUnvouchedClones(context: DetachContext, elementId: ElementId): DetachedClones {
  const pairs = context.elements.getClonesWithin(elementId).flatMap((clone) => findUnvouchedPair(context, clone) ?? []);
  detach(context, pairs);
  return Object.fromEntries(pairs.map(({ clone, original }) => [clone._id, original._id]));
}

/** By the id of each copy, that of its original. */
export type DetachedClones = Record<ElementId, ElementId>;

/** Keeps copies in step with their originals again, where nobody has written in them and somebody answers for them. */
export function attachClones(context: DetachContext, detached: DetachedClones) {
  const { elements } = context;
  const attached = Object.entries(detached).flatMap(([id, originalId]) => {
    const [copy, original] = [id, originalId].map(elements.get);
    const isUntouched = copy && original && copy.elementType === original.elementType && isAsCopied(originalId, copy);
    if (!isUntouched || isDeleted(copy) || !isVouchedFor(elements, { clone: copy, original })) return [];
    saveReplaced(context, copy, {
      elementType: ElementType.CLONE_TYPE,
      content: toCloneContent(copy.content, originalId),
    });
    refreshHasClones(context, originalId);
    return copy;
  });
  reloadBoardsOf(context, attached);
}

/** The same for one clone. Answers whether it has become a plain copy; to tell others of it is up to the caller. */
export function detachUnvouchedClone(context: DetachContext, clone: StoredElement) {
  const pair = findUnvouchedPair(context, clone);
  if (pair) makePlain(context, pair);
  return !!pair;
}

/**
 * Whoever has taken clones to another owner's board answers for them from then on. Without the right to change the
 * originals they have taken plain copies, as if they had copied the clones.
 */
export function answerForMovedClones(context: ChangeContext, movedId: ElementId) {
  const { elements, holder, session } = context;
  const moved = elements.get(movedId);
  // A board keeps its owner wherever it goes.
  if (!moved || isBoard(moved)) return;

  const contents = getDescendants(elements, movedId, (element) => !isBoard(element));
  const pairs = [moved, ...contents].flatMap((clone) => {
    const original = isClone(clone) ? elements.get(clone.content?.linkTo ?? '') : undefined;
    return original && !isDeleted(original) ? { clone, original } : [];
  });
  const [answeredFor, others] = partition(pairs, ({ original }) =>
    canSave(getPermission(elements, holder, original._id)),
  );

  for (const { clone } of answeredFor) elements.save({ ...clone, meta: { ...clone.meta, vouchedBy: session.userId } });
  detach(
    context,
    others.filter(({ clone, original }) => {
      const userId = getOwnerId(elements, clone._id);
      return !canSave(getPermission(elements, { userId }, original._id));
    }),
  );
}
