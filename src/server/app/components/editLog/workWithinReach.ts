import { memoize } from 'es-toolkit';
import { BATCH_ACTION_TYPE } from '#common/actions/batchActions.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { elementHasInterestingContentForTrash } from '#common/elements/utils/elementTrashUtils.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { canRead, canWrite } from '#common/permissions/permissionUtil.ts';
import type { Fields } from '../../http/input.ts';
import { anyFields, lenient, listOf } from '../../parsers.ts';
import type { Stores } from '../../serviceContext.ts';
import { type ElementStore, isDeleted, type StoredElement } from '../elementStore/elementStore.ts';
import { getPermission } from '../permissions/rights.ts';
import type { Maker } from './editLog.ts';

/** Thrown to take back a replay that must leave elements as they are. */
class Withheld extends Error {
  readonly ids: readonly ElementId[];
  constructor(ids: readonly ElementId[]) {
    super('Somebody has gone on with it.');
    this.ids = ids;
  }
}

export function withhold(id: ElementId): never {
  throw new Withheld([id]);
}

/** Links by which somebody has come give the same right as an entry with their name. */
const getHolder = ({ history, permissions }: Stores, userId: string): PermissionHolder => ({
  userId,
  links: history
    .getViews(userId)
    .flatMap(({ permissionId }) => (permissionId ? (permissions.getActive(permissionId) ?? []) : [])),
});

function createReach(stores: Stores) {
  const { elements } = stores;
  const getHolderOf = memoize((userId: string) => getHolder(stores, userId));

  /** A trash is a refuge only for what it lists, and for those who may take it out again. */
  function isListed(element: StoredElement, holder: PermissionHolder) {
    const boardId = getBoardIdFromTrashId(element.location?.parentId ?? '');
    return elementHasInterestingContentForTrash(element) && canWrite(getPermission(elements, holder, boardId));
  }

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
    const element = elements.get(id);
    const originalId = (isClone(element) && element?.content?.linkTo) || id;
    const copies = elements.getRowsLinkingTo(originalId).filter(({ elementType }) => isClone(elementType));
    return [id, originalId, ...copies.map((copy) => copy.id)].some((each) => isShown(each, getHolderOf(userId)));
  };
}

const parseList = listOf(anyFields);
const isTextId = (id: unknown): id is ElementId => typeof id === 'string';

/** The elements that an action may take away from where they lie, or make something else of. */
function listDisplaced(elements: ElementStore, action: Fields): ElementId[] {
  if (action.type === BATCH_ACTION_TYPE)
    return parseList(action.payload).flatMap((member) => listDisplaced(elements, member));
  const getId = ({ id, clonedElementId }: Fields) => id ?? clonedElementId;
  const entries = action.moves ?? action.updates;
  if (!entries) return [getId(action)].filter(isTextId);
  return parseList(entries).flatMap((entry) => {
    const { parentId } = lenient(anyFields)(entry.location) ?? {};
    const id = getId(entry);
    return parentId && isTextId(id) && elements.get(id)?.location?.parentId !== parentId ? id : [];
  });
}

/** The action without what it does to the elements. */
function without(action: Fields, ids: ReadonlySet<unknown>): Fields[] {
  if (action.type === BATCH_ACTION_TYPE)
    return [{ ...action, payload: parseList(action.payload).flatMap((member) => without(member, ids)) }];
  const key = ['moves', 'updates'].find((each) => action[each]);
  if (key) return [{ ...action, [key]: parseList(action[key]).filter(({ id }) => !ids.has(id)) }];
  return ids.has(action.id ?? action.clonedElementId) ? [] : [action];
}

/**
 * Replays an undo or redo. Where somebody else has put something in since its step, can reach that now, and could not do so
 * afterwards, the element stays as it is.
 */
export function keepWithinReach<Result>(
  stores: Stores,
  maker: Maker,
  action: Fields,
  replay: (action: Fields, withheldIds: ReadonlySet<ElementId>) => Result,
): Result {
  const { db, editLog } = stores;
  const canReach = createReach(stores);
  const withheldIds = new Set<ElementId>();

  function attempt() {
    const [remaining = { ...action, type: BATCH_ACTION_TYPE, payload: [] }] = without(action, withheldIds);
    const works = listDisplaced(stores.elements, remaining)
      .flatMap((rootId) => editLog.getWorkSince(rootId, maker).map((work) => ({ ...work, rootId })))
      .filter(({ id, userId }) => canReach(id, userId));
    const result = replay(remaining, withheldIds);
    const lost = works.filter(({ id, userId }) => !canReach(id, userId));
    if (lost.length > 0) throw new Withheld(lost.map(({ rootId }) => rootId));
    return result;
  }

  for (;;) {
    try {
      return db.transaction(attempt);
    } catch (error) {
      if (!(error instanceof Withheld)) throw error;
      for (const id of error.ids) withheldIds.add(id);
    }
  }
}
