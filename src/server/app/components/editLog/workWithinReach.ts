import { difference, isEqual, memoize, once } from 'es-toolkit';
import type { Action } from '#common/actions/actionTypes.ts';
import { BATCH_ACTION_TYPE } from '#common/actions/batchActions.ts';
import { getListKey } from '#common/elements/elementActionKinds.ts';
import { ELEMENT_CONVERT_TO_CLONE_REVERT, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { getReaderIds } from '#common/elements/utils/undoRules.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { canRead, canWrite, hasPermission } from '#common/permissions/permissionUtil.ts';
import type { Fields } from '../../http/input.ts';
import { anyFields, lenient, listOf } from '../../parsers.ts';
import type { Stores } from '../../serviceContext.ts';
import { getDeletion } from '../elementChanges/deletedContents.ts';
import { getPath } from '../elementStore/elementPath.ts';
import { type ElementRow, isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { createContentsLimit, limitReading, requireAcceptable } from '../elementStore/limitReading.ts';
import { getPermission } from '../permissions/rights.ts';
import type { PresenceRegistry } from '../presence/presenceRegistry.ts';
import type { Maker, Work } from './editLog.ts';
import { compareOnlookers, isListedInTrash, isTrashOpenTo } from './onlookers.ts';

/** No window's undo needs as many: each attempt withholds all that it can find. */
const MAX_ATTEMPTS = 5;

/** Thrown to take back a replay, which begins anew without the elements that are withheld. */
class Incomplete extends Error {}

/** Links by which somebody has come give the same right as an entry with their name. */
const getHolder = ({ history, permissions }: ReachStores, userId: string): PermissionHolder => ({
  userId,
  links: history
    .getViews(userId)
    .flatMap(({ permissionId }) => (permissionId ? (permissions.getActive(permissionId) ?? []) : [])),
});

type ReachStores = Pick<Stores, 'elements' | 'comments' | 'history' | 'permissions'>;

function createReach(stores: ReachStores, getHolderOf: (userId: string) => PermissionHolder) {
  const { elements } = stores;

  /** A trash is a refuge only for what it lists, and for those who may take it out again. */
  const isListed = (element: StoredElement, holder: PermissionHolder) =>
    isListedInTrash(stores, element) &&
    isTrashOpenTo(elements, element, holder.userId) &&
    canWrite(getPermission(elements, holder, getBoardIdFromTrashId(element.location?.parentId ?? '')));

  function isShown(id: ElementId, holder: PermissionHolder) {
    const seenIds = new Set<ElementId>();
    for (let element = elements.get(id); element && !seenIds.has(element._id); ) {
      if (isDeleted(element) || (isElementInTrashSection(element) && !isListed(element, holder))) return false;
      seenIds.add(element._id);
      element = elements.get(getBoardIdFromTrashId(element.location?.parentId ?? ''));
    }
    return canRead(getPermission(elements, holder, id));
  }

  /** Whether the user can see what is in the element, there or in another synced copy of it. */
  return (id: ElementId, userId: string) => {
    const holder = getHolderOf(userId);
    if (isShown(id, holder)) return true;
    const element = elements.get(id);
    const originalId = (isClone(element) && element?.content?.linkTo) || id;
    const copies = elements.getRowsLinkingTo(originalId).filter(({ elementType }) => isClone(elementType));
    return [originalId, ...copies.map((copy) => copy.id)].some((each) => isShown(each, holder));
  };
}

const parseList = listOf(anyFields);
const isTextId = (id: unknown): id is ElementId => typeof id === 'string';

/** Where an action names what it changes, if that can be several elements. Its other fields say nothing, whatever they hold. */
const findListKey = (action: Fields) => (action.type === BATCH_ACTION_TYPE ? 'payload' : getListKey(action as Action));

const getId = ({ type, id, clonedElementId }: Fields) =>
  type === ELEMENT_CONVERT_TO_CLONE_REVERT ? clonedElementId : id;

/** By its id, where an element is to go; nothing where more than its place may change. */
type Displaced = Map<ElementId, ElementId | undefined>;

/** The elements that an action may take away from where they lie, or make something else of. */
function listDisplaced(elements: ElementStore, action: Fields): [ElementId, ElementId | undefined][] {
  const key = findListKey(action);
  if (!key) return [getId(action)].filter(isTextId).map((id) => [id, undefined]);
  const entries = parseList(action[key]);
  if (action.type === BATCH_ACTION_TYPE) return entries.flatMap((member) => listDisplaced(elements, member));
  return entries.flatMap(({ id, location }) => {
    const { parentId } = lenient(anyFields)(location) ?? {};
    if (!isTextId(parentId) || !isTextId(id) || elements.get(id)?.location?.parentId === parentId) return [];
    return [[id, action.type === ELEMENT_MOVE_MULTI ? parentId : undefined]];
  });
}

function getDisplaced(elements: ElementStore, action: Fields) {
  const displaced: Displaced = new Map();
  for (const [id, parentId] of listDisplaced(elements, action))
    displaced.set(id, !displaced.has(id) || displaced.get(id) === parentId ? parentId : undefined);
  return displaced;
}

/** The action without what it does to the elements. */
function without(action: Fields, ids: ReadonlyMap<unknown, unknown>): Fields[] {
  const key = findListKey(action);
  if (!key) return ids.has(getId(action)) ? [] : [action];
  const entries = parseList(action[key]);
  const isBatch = action.type === BATCH_ACTION_TYPE;
  const left = isBatch ? entries.flatMap((member) => without(member, ids)) : entries.filter(({ id }) => !ids.has(id));
  return [{ ...action, [key]: left }];
}

/** The elements that an undo or redo is to leave as they are, and whether that is since somebody else is at work in them. */
type Withheld = Map<ElementId, boolean>;

/** The element, and what it lies in. A synced copy shows its original, and goes with that. */
function getShownPath(elements: ElementStore, id: ElementId) {
  const originalId = elements.getRow(id)?.linkTo;
  return [...getPath(elements, id), ...(originalId ? getPath(elements, originalId) : [])];
}

/** Whoever is writing would be cut off by another board, type or original. */
const getFooting = (row: ElementRow | undefined) => [row?.boardId, row?.elementType, row?.linkTo];

/** Something of somebody else's that an undo must not take away, and must not show to others. */
type Stake = Work & {
  isReached: boolean;
  /** Where somebody stands who may be writing. */
  footing?: unknown[];
  /** Whom it is open to, if it has been put in since the step. */
  readers?: ReadonlySet<string>;
};

/**
 * Replays an undo or redo, without what would take somebody's work out of their sight, or put it into that of others:
 * - Whoever can reach their own work now, and could before the step or has put it in since, can do so afterwards.
 * - Whoever cannot read now what others than the sender have put in since cannot do so afterwards.
 * - Whoever may be writing is not cut off.
 * `replay` can add others that are to stay.
 */
export function keepWithinReach<Result>(
  stores: Stores,
  presence: PresenceRegistry,
  { maker, holder }: { maker: Maker; holder: PermissionHolder },
  action: Fields,
  replay: (action: Fields, withheld: Withheld) => Result,
): Result {
  const { db, editLog, elements } = stores;
  const getHolderOf = memoize((userId: string) => getHolder(stores, userId));
  const canReach = createReach(stores, getHolderOf);
  const withheld: Withheld = new Map();
  const listInOthersHands = once(() =>
    presence
      .listInHand()
      .filter(({ userId }) => userId !== maker.userId)
      .map((work) => ({ ...work, path: getShownPath(elements, work.id) })),
  );

  /** Whom each board is open to, worked out once. */
  const createReaders = () => {
    const getIds = memoize((boardId: ElementId) => getReaderIds(elements.get, boardId));
    return (id: ElementId) => getIds(elements.getNearestBoardId(id) ?? id);
  };

  /** Nobody takes away what they have no right to: there is nothing to ask about it. */
  function isTakeable(element: StoredElement) {
    if (isDeleted(element)) return getDeletion(stores, element._id).editors.includes(maker.userId);
    return hasPermission(getRequiredSavePermission(element.elementType), getPermission(elements, holder, element._id));
  }

  /** What others have in the element, and what they have put in since the step, if its way back changes who sees it. */
  function listWork(element: StoredElement, parentId: ElementId | undefined, countContents: (id: ElementId) => void) {
    const id = element._id;
    const change = parentId ? compareOnlookers(stores, element, parentId) : undefined;
    if (parentId && !change) return { earlier: [], since: [] };

    countContents(id);
    const mayBeLost = !change || difference(change.before, change.after).length > 0;
    const readersBefore = mayBeLost ? editLog.getReadersBefore(id, maker) : [];
    const couldRead = ({ userId }: Work) =>
      !readersBefore ||
      readersBefore.includes(userId) ||
      getHolderOf(userId).links?.some(({ aclId }) => readersBefore.includes(aclId));
    return {
      earlier: readersBefore?.length === 0 ? [] : editLog.getWork(id, maker).filter(couldRead),
      since: editLog.getWorkSince(id, maker),
    };
  }

  function attempt() {
    const [remaining = { ...action, type: BATCH_ACTION_TYPE, payload: [] }] = without(action, withheld);
    const withheldBefore = withheld.size;
    const countContents = createContentsLimit(elements);
    const getReadersBefore = createReaders();

    /** What others have to do with the element, and how they stand to that. */
    function listStakes(rootId: ElementId, parentId: ElementId | undefined): Stake[] {
      const element = elements.get(rootId);
      if (!element || !isTakeable(element)) return [];
      const inHand = listInOthersHands().filter(({ path }) => path.includes(rootId));
      const { earlier, since } = listWork(element, parentId, countContents);
      const putInSince = [
        ...inHand.map(({ id, userId }) => ({ id, userId, footing: getFooting(elements.getRow(id)) })),
        ...since,
      ];
      const stakes = [...earlier, ...putInSince.map((work) => ({ ...work, readers: getReadersBefore(work.id) }))];
      return stakes.map((stake) => ({ ...stake, isReached: canReach(stake.id, stake.userId) }));
    }

    const stakes = [...getDisplaced(limitReading(elements), remaining)].map(([rootId, parentId]) => ({
      rootId,
      held: listStakes(rootId, parentId),
    }));
    const result = replay(remaining, withheld);
    const getReaders = createReaders();
    const isBroken = ({ id, userId, footing, isReached, readers }: Stake) =>
      (isReached && !canReach(id, userId)) ||
      (isReached && footing && !isEqual(footing, getFooting(elements.getRow(id)))) ||
      (readers && [...getReaders(id)].some((each) => !readers.has(each)));
    for (const { rootId, held } of stakes) {
      const broken = held.filter(isBroken);
      if (broken.length > 0 && !withheld.has(rootId))
        withheld.set(
          rootId,
          broken.some(({ footing }) => footing),
        );
    }
    if (withheld.size > withheldBefore) throw new Incomplete();
    return result;
  }

  for (let attempts = 1; ; attempts++) {
    requireAcceptable(attempts <= MAX_ATTEMPTS);
    try {
      return db.transaction(attempt);
    } catch (error) {
      if (!(error instanceof Incomplete)) throw error;
    }
  }
}
