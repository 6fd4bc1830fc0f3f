import { memoize, once, uniq } from 'es-toolkit';
import type { Action } from '#common/actions/actionTypes.ts';
import { BATCH_ACTION_TYPE } from '#common/actions/batchActions.ts';
import { getListKey } from '#common/elements/elementActionKinds.ts';
import { ELEMENT_CONVERT_TO_CLONE_REVERT } from '#common/elements/elementConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { elementIsInterestingForTrash } from '#common/elements/utils/elementTrashUtils.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import type { PermissionHolder } from '#common/permissions/permissionResolver.ts';
import { canRead, canWrite } from '#common/permissions/permissionUtil.ts';
import type { Fields } from '../../http/input.ts';
import { anyFields, lenient, listOf } from '../../parsers.ts';
import type { Stores } from '../../serviceContext.ts';
import { getPath } from '../elementChanges/elementChecks.ts';
import { type ElementStore, isDeleted, type StoredElement } from '../elementStore/elementStore.ts';
import { createContentsLimit, limitReading, requireAcceptable } from '../elementStore/limitReading.ts';
import { getPermission } from '../permissions/rights.ts';
import type { PresenceRegistry } from '../presence/presenceRegistry.ts';
import type { Maker } from './editLog.ts';

/** No window's undo needs as many: each attempt withholds all that it can find. */
const MAX_ATTEMPTS = 5;

/** Thrown to take back a replay, which begins anew without the elements that are withheld. */
class Incomplete extends Error {}

/** Links by which somebody has come give the same right as an entry with their name. */
const getHolder = ({ history, permissions }: Stores, userId: string): PermissionHolder => ({
  userId,
  links: history
    .getViews(userId)
    .flatMap(({ permissionId }) => (permissionId ? (permissions.getActive(permissionId) ?? []) : [])),
});

function createReach(stores: Stores) {
  const { elements, comments } = stores;
  const getHolderOf = memoize((userId: string) => getHolder(stores, userId));

  /** A trash is a refuge only for what it lists, and for those who may take it out again. */
  function isListed(element: StoredElement, holder: PermissionHolder) {
    const boardId = getBoardIdFromTrashId(element.location?.parentId ?? '');
    const contents = {
      hasChildren: elements.getChildren(element._id).some((child) => !isDeleted(child)),
      hasComments: comments.getOfThread(element._id).some((comment) => !comment.isDeleted),
    };
    return elementIsInterestingForTrash(element, contents) && canWrite(getPermission(elements, holder, boardId));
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

/** The elements that an action may take away from where they lie, or make something else of. */
function listDisplaced(elements: ElementStore, action: Fields): ElementId[] {
  const key = findListKey(action);
  if (!key) return [getId(action)].filter(isTextId);
  const entries = parseList(action[key]);
  if (action.type === BATCH_ACTION_TYPE) return entries.flatMap((member) => listDisplaced(elements, member));
  return entries.flatMap(({ id, location }) => {
    const { parentId } = lenient(anyFields)(location) ?? {};
    return parentId && isTextId(id) && elements.get(id)?.location?.parentId !== parentId ? id : [];
  });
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

/**
 * Replays an undo or redo. Where somebody else has put something in since its step, can reach that now, and could not do so
 * afterwards, the element stays as it is. So it does where somebody may be writing who would be cut off. `replay` can add
 * others that are to stay.
 */
export function keepWithinReach<Result>(
  stores: Stores,
  presence: PresenceRegistry,
  maker: Maker,
  action: Fields,
  replay: (action: Fields, withheld: Withheld) => Result,
): Result {
  const { db, editLog, elements } = stores;
  const canReach = createReach(stores);
  const withheld: Withheld = new Map();
  const listInOthersHands = once(() =>
    presence.listInHand().flatMap(({ id, userId }) => {
      const element = userId === maker.userId ? undefined : elements.get(id);
      return element ? { id, userId, held: elements.getRow(id), path: getPath(elements, element) } : [];
    }),
  );

  function attempt() {
    const [remaining = { ...action, type: BATCH_ACTION_TYPE, payload: [] }] = without(action, withheld);
    const withheldBefore = withheld.size;
    const countContents = createContentsLimit(elements);
    const works = uniq(listDisplaced(limitReading(elements), remaining)).flatMap((rootId) => {
      countContents(rootId);
      const inHand = listInOthersHands().filter(({ path }) => path.includes(rootId));
      const stored = editLog.getWorkSince(rootId, maker).map((work) => ({ ...work, held: undefined }));
      return [...inHand, ...stored]
        .filter(({ id, userId }) => canReach(id, userId))
        .map(({ id, userId, held }) => ({ id, userId, held, rootId }));
    });
    const result = replay(remaining, withheld);
    for (const { id, userId, held, rootId } of works) {
      const { boardId, elementType } = elements.getRow(id) ?? {};
      // Another board or type would cut off whoever is writing.
      const isCutOff = held && (held.boardId !== boardId || held.elementType !== elementType);
      if (!withheld.has(rootId) && (isCutOff || !canReach(id, userId))) withheld.set(rootId, !!held);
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
