import { isEqual, pick, uniq } from 'es-toolkit';
import { ELEMENT_CREATE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ElementId, ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { PLACE } from '#common/elements/utils/describeEdits.ts';
import { getBoardIdFromTrashId, isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import { getContentKeys } from '#common/elements/utils/elementPropertyUtils.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isAlias, isBoard, isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { holds } from '#common/elements/utils/expectedElement.ts';
import { losesMore } from '#common/elements/utils/handWork.ts';
import { isOvertakenPush } from '#common/elements/utils/overtakenPush.ts';
import { resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { anyFields, contentText, flag, lenient, listOf, optional, record, text } from '../../parsers.ts';
import { answerForMovedClones, detachUnvouchedClones } from '../clones/detachClones.ts';
import { refreshOriginalsOf } from '../clones/hasClones.ts';
import { getWrittenSince, isPlaceHeld } from '../editLog/overtaken.ts';
import { type ElementStore, isDeleted, type StoredElement } from '../elementStore/elementStore.ts';
import type { ActionContext, ActionHandler } from '../socket/actionHandler.ts';
import { createAudience, type EntryRelay, getHomeBoardIds, relayEntries } from './audience.ts';
import {
  type ChangeContext,
  findElement,
  findRemovable,
  findWithinReach,
  getPath,
  isRemoved,
  requireBits,
  requirePlace,
  requireRemovable,
} from './elementChecks.ts';
import { parseExpected, parseLocation, parseScore } from './elementParsers.ts';
import {
  getContainingBoardId,
  getDescendants,
  getEndOfList,
  getOwnerId,
  noteEdit,
  saveEdited,
  saveNew,
} from './elementWrites.ts';

/** Leaves an alias in the owner's home inbox, who would otherwise have no way to the board. */
function leaveWayToBoard(context: ChangeContext, board: StoredElement, ownerId: string) {
  const { elements, users, ids, publish } = context;
  const homeId = users.get(ownerId)?.rootBoardId;
  const hasWay = elements
    .getRowsLinkingTo(board._id)
    .some((row) => isAlias(row.elementType) && row.boardId === homeId && row.state === 'PRESENT');
  if (!homeId || hasWay) return;

  const { _id: id, ...alias } = saveNew(context, {
    _id: ids.nextElementId(),
    elementType: ElementType.ALIAS_TYPE,
    location: getEndOfList(elements, homeId),
    content: { linkTo: board._id },
  });
  publish([homeId, getPersonalUserChannel(ownerId)], { type: ELEMENT_CREATE, id, ...alias, timestamp: Date.now() });
}

function keepOwnersAccess(context: ChangeContext, moved: StoredElement, sourceId: ElementId, destinationId: ElementId) {
  const { elements } = context;
  const ownerId = getOwnerId(elements, sourceId);
  if (!ownerId || ownerId === getOwnerId(elements, destinationId)) return;

  const isOnDestination = ({ _id }: StoredElement) => getContainingBoardId(elements, _id) === destinationId;
  for (const element of [moved, ...getDescendants(elements, moved._id, isOnDestination)]) {
    if (isBoard(element) && getOwnerId(elements, element._id) === ownerId) leaveWayToBoard(context, element, ownerId);
  }
}

/** Somebody has deleted the place, or put it into the trash. What comes out of the trash may still move within it. */
const isPlaceGone = (
  elements: ElementStore,
  element: StoredElement,
  parent: StoredElement,
  location: ElementLocation,
) =>
  isDeleted(parent) ||
  (!isLocationInTrash(location) && isRemoved(elements, parent._id) && !isRemoved(elements, element._id));

/** The element and the place that it goes to, for who may take it from the one to the other. */
function findMovable(context: ChangeContext, id: ElementId, { parentId }: ElementLocation) {
  const element = findRemovable(context, id);
  const parent = findElement(context.elements, getBoardIdFromTrashId(parentId));
  requireBits(context, parent._id, getRequiredSavePermission(element.elementType));
  return { element, parent };
}

function storeMove(context: ChangeContext, id: ElementId, requested: ElementLocation): EntryRelay | undefined {
  const { elements } = context;
  const { element, parent } = findMovable(context, id, requested);
  if (isDeleted(element)) return undefined;
  if (isPlaceGone(elements, element, parent, requested)) {
    context.noteLeftOut?.(id, true);
    return undefined;
  }

  const isInPlace = requested.parentId === element.location?.parentId && elements.getRow(id)?.state === 'PRESENT';
  if (!isInPlace) context.countContents?.(id);
  const location = requirePlace(context, element, requested);
  const sourceBoardId = getContainingBoardId(elements, id);
  const moved = saveEdited(context, { ...element, location });
  const destinationBoardId = getContainingBoardId(elements, id);

  // Only a move to another parent can take the element, and the clones in it, into or out of the trash.
  if (location.parentId !== element.location?.parentId)
    refreshOriginalsOf(context, [moved, ...getDescendants(elements, id)]);
  if (sourceBoardId !== destinationBoardId) keepOwnersAccess(context, moved, sourceBoardId, destinationBoardId);

  const channels = [sourceBoardId, ...getHomeBoardIds(elements, id)];
  return (receiver) => {
    if (!channels.some(receiver.hears)) return undefined;
    const from = receiver.canRead(sourceBoardId) ? element.location : undefined;
    return { entry: { id, location, from }, activity: { sourceBoardId, destinationBoardId } };
  };
}

/** Clones are looked at only after the last move, since they may travel together with their original. */
function withClonesChecked<Result>(context: ChangeContext, ids: ElementId[], move: () => Result) {
  const { elements } = context;
  const sources = ids.map((id) => ({ id, sourceId: getContainingBoardId(elements, id) }));
  const result = move();
  for (const { id, sourceId } of sources) {
    const boardId = getContainingBoardId(elements, id);
    if (boardId === sourceId) continue;
    detachUnvouchedClones(context, id);
    if (getOwnerId(elements, boardId) !== getOwnerId(elements, sourceId)) answerForMovedClones(context, id);
  }
  return result;
}

/** Checks and stores one move. Both boards hear of it. A deleted element stays where it is. */
export const moveElement = (context: ChangeContext, id: ElementId, requested: ElementLocation) =>
  withClonesChecked(context, [id], () => storeMove(context, id, requested));

/** Who may only read a board was not told what others have changed about an element in its trash. */
function tellReadersOfRestored({ elements, announce }: ActionContext, ids: readonly ElementId[]) {
  const restored = ids.flatMap((id) => {
    const element = findElement(elements, id);
    return isBoard(element) ? element : [element, ...getDescendants(elements, id, (each) => !isBoard(each))];
  });
  const relays = restored.map(({ _id: id, content, meta }): EntryRelay => {
    const findBoardId = createAudience(elements, id);
    return (receiver) => {
      const { lookup, holder } = receiver.getReader();
      const boardId = canSave(resolvePermission(lookup, id, holder)) ? undefined : findBoardId(receiver);
      return boardId
        ? { entry: { id, changes: content, meta: pick(meta ?? {}, ['versionId']) }, activity: { boardId } }
        : undefined;
    };
  });
  announce((receiver) => {
    const fields = relayEntries('updates', relays)(receiver);
    return fields && { type: ELEMENT_UPDATE, timestamp: Date.now(), ...fields };
  });
}

const parseMove = record({
  id: text,
  location: parseLocation,
  from: lenient(parseLocation),
  autoPush: lenient(flag),
  knownWork: optional(listOf(contentText)),
  expected: parseExpected,
});

type Move = ReturnType<typeof parseMove>;

/** Whether the element would take along into the trash what the sender does not know of. */
function takesMore({ elements, countContents }: ActionContext, id: ElementId, { location, knownWork }: Move) {
  if (!knownWork || !isLocationInTrash(location)) return false;
  countContents?.(id);
  const taken = [findElement(elements, id), ...getDescendants(elements, id)];
  return taken.some((element) => losesMore(element, undefined, knownWork));
}

/**
 * Whether the element would come into itself, since somebody has put the place that it is moved to into it. No window asks
 * for that otherwise, and each says where the element comes from.
 */
const isCrossed = (elements: ElementStore, element: StoredElement, { from, location }: Move) =>
  from !== undefined &&
  isContainerType(element) &&
  getPath(elements, findElement(elements, getBoardIdFromTrashId(location.parentId))).includes(element._id);

/** An undo gives back the place that its step had replaced, though its window may not have heard of that one. */
function getReplacedPlace({ editLog, maker }: ActionContext, { id, location, autoPush }: Move): ElementLocation {
  const replaced = !autoPush && maker?.isReplay && editLog.getReplaced(id, maker)[PLACE];
  const place = (replaced || location) as ElementLocation;
  return place.parentId === location.parentId && place.section === location.section ? place : location;
}

export const handleMove: ActionHandler = (action, context) => {
  const moves = listOf(anyFields)(action.moves)
    .filter(({ noSync }) => !noSync)
    .map(parseMove);
  const applyMove = (move: Move): EntryRelay | undefined => {
    const { id, autoPush, expected } = move;
    if (expected && !findWithinReach(context, id, true, () => findMovable(context, id, move.location)))
      return undefined;
    const stored = findElement(context.elements, id);
    // What has only made way goes back only from where it went to.
    const written = expected && !autoPush ? getWrittenSince(context, id) : undefined;
    const isOvertaken =
      (expected && !isPlaceHeld(stored, expected.location, written)) ||
      getContentKeys(expected?.changes ?? {}).some((key) => !holds(stored, expected?.changes ?? {}, key)) ||
      isCrossed(context.elements, stored, move) ||
      takesMore(context, id, move);
    if (isOvertaken || isOvertakenPush(move, stored.location)) {
      requireRemovable(context, stored);
      if (isOvertaken) context.noteLeftOut?.(id, !autoPush);
      return undefined;
    }
    const location = getReplacedPlace(context, move);
    if (!isEqual(location, move.location)) context.noteLeftOut?.(id);
    const relay = storeMove(context, id, location);
    const isWork = location.parentId !== stored.location?.parentId;
    if (relay && !autoPush) noteEdit(context, { id, fields: [PLACE], isWork }, { [PLACE]: stored.location });
    return (receiver) => {
      const seen = relay?.(receiver);
      return seen && { ...seen, entry: { ...seen.entry, autoPush } };
    };
  };
  const movedIds = uniq(moves.map(({ id }) => id));
  const trashedIds = movedIds.filter((id) => context.elements.getRow(id)?.state === 'TRASHED');
  const relays = withClonesChecked(context, movedIds, () => moves.map(applyMove));
  const restoredIds = trashedIds.filter((id) => context.elements.getRow(id)?.state === 'PRESENT');
  if (restoredIds.length > 0) tellReadersOfRestored(context, restoredIds);
  return relayEntries('moves', relays, { moveOperation: lenient(text)(action.moveOperation) });
};

const parseScores = listOf(record({ id: text, score: parseScore }));

/** Makes room in a list without changing its order, so nobody counts as having edited the elements. */
export const handleResetScores: ActionHandler = (action, context) => {
  const { elements } = context;
  const relays = parseScores(action.scores).map(({ id, score }): EntryRelay | undefined => {
    const element = findElement(elements, id);
    const { location } = element;
    requireRemovable(context, element);
    if (!location || isDeleted(element)) return undefined;

    elements.save({ ...element, location: { ...location, position: { ...location.position, score } } });
    const boardId = getContainingBoardId(elements, id);
    return (receiver) => (receiver.hears(boardId) ? { entry: { id, score }, activity: { boardId } } : undefined);
  });
  return relayEntries('scores', relays);
};
