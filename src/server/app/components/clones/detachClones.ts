import { groupBy, memoize, omit, partition, sortBy } from 'es-toolkit';
import { ELEMENT_FORCE_LOAD } from '#common/elements/elementConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { toCloneContent, toDuplicateContent } from '#common/elements/utils/elementCopyUtils.ts';
import { isBoard, isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { createServerVersionId } from '#common/elements/utils/elementVersionComparisonUtils.ts';
import { getCopiedId, getCopyMark, getHandWork, isAsCopied } from '#common/elements/utils/handWork.ts';
import { getReaderIds } from '#common/elements/utils/undoRules.ts';
import type { HeldLink } from '#common/permissions/permissionResolver.ts';
import { canSave, isBlocked } from '#common/permissions/permissionUtil.ts';
import { couldEdit } from '../elementChanges/deletedContents.ts';
import type { ChangeContext } from '../elementChanges/elementChecks.ts';
import { getContainingBoardId, getDescendants, getOwnerId } from '../elementChanges/elementWrites.ts';
import { isDeleted, parseElement, type StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { getFollowedLinks } from '../permissions/followedLinks.ts';
import { getPermission } from '../permissions/rights.ts';
import { getCloneRows, isBoardGone, isInUse } from './cloneRows.ts';
import { refreshHasClones } from './hasClones.ts';

type DetachContext = Pick<ChangeContext, 'elements' | 'history' | 'permissions' | 'publish'>;
type FollowUpContext = DetachContext & Pick<ChangeContext, 'chores'>;

/** What a clone shows, as an element of its own. */
export const toPlainCopy = (clone: StoredElement, original: StoredElement) => ({
  elementType: original.elementType,
  content: { ...original.content, ...omit(clone.content ?? {}, ['linkTo']) },
});

type Pair = { clone: StoredElement; original: StoredElement };

const getVoucherId = ({ meta }: StoredElement) => meta?.vouchedBy ?? meta?.creator;

/** Whether the owner of its board can answer for a clone: nobody may read the original by it who could not do so otherwise. */
function canOwnerAnswer(elements: ElementStore, { clone, original }: Pair) {
  if (!canSave(getPermission(elements, { userId: getOwnerId(elements, clone._id) }, original._id))) return false;
  const readerIds = getReaderIds(elements.get, original._id);
  return [...getReaderIds(elements.get, clone._id)].every((id) => readerIds.has(id));
}

/**
 * Whether the clone may show its original, and change it: while whoever has put it there may do so, unless the owner of its
 * board was removed; and after that, while the owner can answer for it.
 */
function isVouchedFor(context: DetachContext, pair: Pair) {
  const { elements } = context;
  const { clone, original } = pair;
  const voucherId = getVoucherId(clone);
  const getValue = (userId?: string, links?: HeldLink[]) => getPermission(elements, { userId, links }, original._id);
  if (isBlocked(getValue(getOwnerId(elements, clone._id)))) return false;
  if (canSave(getValue(voucherId)) || canOwnerAnswer(elements, pair)) return true;
  return !!voucherId && canSave(getValue(voucherId, getFollowedLinks(context, voucherId)));
}

/** The same for many clones of one original. Those in one place, by the same hand, are all alike. */
const createVouchingTest = (context: DetachContext, original: StoredElement) =>
  memoize((clone: StoredElement) => isVouchedFor(context, { clone, original }), {
    getCacheKey: (clone) => `${clone.location?.parentId} ${getVoucherId(clone)}`,
  });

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

/** What a clone shows in the end, should its original be one, too. */
function getShown({ get }: ElementStore, original: StoredElement) {
  const seenIds = new Set<ElementId>();
  let shown: StoredElement | undefined = original;
  while (shown && isClone(shown) && !seenIds.has(shown._id)) {
    seenIds.add(shown._id);
    shown = get(shown.content?.linkTo ?? '');
  }
  return shown ?? original;
}

/** The mark tells whether anybody has written in the copy by the time that its first original comes back. */
function makePlain(context: DetachContext, { clone, original }: Pair) {
  const shown = getShown(context.elements, original);
  const { elementType, content: shownContent } = toPlainCopy(clone, shown);
  const content = toDuplicateContent(shownContent, new Map());
  const formerId = getCopiedId(shown);
  const firstId = formerId && isAsCopied(formerId, shown) ? formerId : shown._id;
  const copyMark = getCopyMark(firstId, getHandWork({ elementType, content }));
  saveReplaced(context, { ...clone, meta: { ...clone.meta, copyMark } }, { elementType, content });
}

/**
 * One of the clones becomes whole, and the others show that one from then on. Those who answer for the others may have no
 * right to it: they are looked at next, in portions. Answers it.
 */
function appointHeir(context: FollowUpContext, original: StoredElement, clones: readonly StoredElement[]) {
  const [heir, ...others] = clones;
  makePlain(context, { clone: heir, original });
  context.elements.relinkClones(others, heir._id);
  refreshHasClones(context, heir._id);
  if (others.length > 0) context.chores.noteClones([heir._id]);
  return heir;
}

/**
 * The clones of a deleted element would show nothing any more. One of them becomes the original of the others: one in
 * use before one in the trash, and one of the same owner, so that the owner's others stay in step with it.
 */
export function passOnDeletedOriginals(context: FollowUpContext, deleted: readonly StoredElement[]) {
  const { elements } = context;
  const isGone = memoize((boardId: ElementId | null) => isBoardGone(elements, boardId));
  const changed = deleted.flatMap(({ _id }) => {
    const rows = getCloneRows(elements, _id).filter(({ boardId }) => !isGone(boardId));
    const original = rows.length > 0 && elements.get(_id);
    if (!original) return [];
    const ownerId = getOwnerId(elements, _id);
    const getOwner = memoize((boardId: ElementId | null) => getOwnerId(elements, boardId ?? ''));
    const clones = sortBy(rows, [(row) => !isInUse(elements, row), ({ boardId }) => getOwner(boardId) !== ownerId]).map(
      parseElement,
    );

    appointHeir(context, original, clones);
    // An undo of the deletion brings the original back without clones.
    saveReplaced(context, original, { content: { ...original.content, hasClones: false } });
    return clones;
  });
  reloadBoardsOf(context, changed);
}

/** For a clone that has just been made: its original can have been deleted a moment before. */
export function passOnDeletedOriginalOf(context: ChangeContext, clone: StoredElement) {
  const original = isClone(clone) ? context.elements.get(clone.content?.linkTo ?? '') : undefined;
  if (original && isDeleted(original) && couldEdit(context, original._id)) passOnDeletedOriginals(context, [original]);
}

/** By the id of each copy, that of its original. */
export type DetachedClones = Record<ElementId, ElementId>;

/**
 * A clone is a way to read and change its original, and would stay one for somebody who has lost the element or what
 * lies in it. Theirs become copies of their own; where one of the two is deleted too, since an undo could bring it back.
 * Answers them with their originals.
 */
export function detachUnvouchedClones(context: FollowUpContext, elementId: ElementId): DetachedClones {
  const { elements } = context;
  const byOriginal = groupBy(elements.getClonesWithin(elementId), ({ content }) => content?.linkTo ?? '');
  const detached = Object.entries(byOriginal).flatMap(([originalId, clones]) => {
    const original = elements.get(originalId);
    const isVouched = original && createVouchingTest(context, original);
    const unvouched = isVouched ? clones.filter((clone) => !isVouched(clone)) : [];
    if (!original || unvouched.length === 0) return [];
    appointHeir(context, original, sortBy(unvouched, [isDeleted]));
    refreshHasClones(context, originalId);
    return unvouched;
  });
  reloadBoardsOf(context, detached);
  return Object.fromEntries(detached.map(({ _id, content }) => [_id, content?.linkTo ?? '']));
}

/** Keeps copies in step with their originals again, where nobody has written in them and somebody answers for them. */
export function attachClones(context: DetachContext, detached: DetachedClones) {
  const { elements } = context;
  const attached = Object.entries(groupBy(Object.keys(detached), (id) => detached[id])).flatMap(([originalId, ids]) => {
    const original = elements.get(originalId);
    if (!original || isDeleted(original)) return [];
    const isVouched = createVouchingTest(context, original);
    const copies = ids
      .flatMap((id) => elements.get(id) ?? [])
      .filter((copy) => copy.elementType === original.elementType && isAsCopied(originalId, copy) && !isDeleted(copy));
    return copies.flatMap((copy) => {
      const followers = getCloneRows(elements, copy._id).map(parseElement);
      if (![copy, ...followers].every(isVouched)) return [];
      saveReplaced(context, copy, {
        elementType: ElementType.CLONE_TYPE,
        content: toCloneContent(copy.content, originalId),
      });
      elements.relinkClones(followers, originalId);
      refreshHasClones(context, originalId);
      return [copy, ...followers];
    });
  });
  reloadBoardsOf(context, attached);
}

/** Ties the clones of an element that is about to become one to its original. Answers whether somebody answers for each. */
export function passOnClones(context: DetachContext, id: ElementId, originalId: ElementId) {
  const { elements } = context;
  const clones = getCloneRows(elements, id).map(parseElement);
  const original = clones.length > 0 ? elements.get(originalId) : undefined;
  if (original && !clones.every(createVouchingTest(context, original))) return false;
  elements.relinkClones(clones, originalId);
  reloadBoardsOf(context, clones);
  return true;
}

/**
 * The same for one clone, together with those that the same person has put onto boards of the same owner: they show that
 * one. Answers those that are out of step now; to tell others of it is up to the caller.
 */
export function detachUnvouchedClone(context: DetachContext, clone: StoredElement) {
  const { elements } = context;
  const original = isClone(clone) ? elements.get(clone.content?.linkTo ?? '') : undefined;
  if (!original || isVouchedFor(context, { clone, original })) return [];

  makePlain(context, { clone, original });
  if (isDeleted(clone)) return [clone];

  const heir = elements.get(clone._id) ?? clone;
  const isVouched = createVouchingTest(context, original);
  const mayFollow = createVouchingTest(context, heir);
  const ownerId = getOwnerId(elements, clone._id);
  const followers = getCloneRows(elements, original._id)
    .map(parseElement)
    .filter((each) => getVoucherId(each) === getVoucherId(clone) && getOwnerId(elements, each._id) === ownerId)
    .filter((each) => !isVouched(each) && mayFollow(each));
  elements.relinkClones(followers, heir._id);
  refreshHasClones(context, heir._id);
  return [clone, ...followers];
}

/**
 * Whoever has taken clones to another owner's board answers for them from then on. Without the right to change the
 * originals they have taken plain copies, as if they had copied the clones: answers those with their originals.
 */
export function answerForMovedClones(context: ChangeContext, movedId: ElementId): DetachedClones {
  const { elements, holder, session } = context;
  const moved = elements.get(movedId);
  // A board keeps its owner wherever it goes.
  if (!moved || isBoard(moved)) return {};

  const contents = getDescendants(elements, movedId, (element) => !isBoard(element));
  const pairs = [moved, ...contents].flatMap((clone) => {
    const original = isClone(clone) ? elements.get(clone.content?.linkTo ?? '') : undefined;
    return original && !isDeleted(original) ? { clone, original } : [];
  });
  const [answeredFor, others] = partition(pairs, ({ original }) =>
    canSave(getPermission(elements, holder, original._id)),
  );

  for (const { clone } of answeredFor) elements.save({ ...clone, meta: { ...clone.meta, vouchedBy: session.userId } });
  const unanswered = others.filter((pair) => !canOwnerAnswer(elements, pair));
  for (const pair of unanswered) makePlain(context, pair);
  for (const { original } of unanswered) refreshHasClones(context, original._id);
  reloadBoardsOf(
    context,
    unanswered.map(({ clone }) => clone),
  );
  return Object.fromEntries(unanswered.map(({ clone, original }) => [clone._id, original._id]));
}
