import { isEmptyObject, isEqual, pick, uniq } from 'es-toolkit';
import { ELEMENT_CREATE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ElementId, ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { PLACE } from '#common/elements/utils/describeEdits.ts';
import { getBoardIdFromTrashId, isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import { getContentKeys } from '#common/elements/utils/elementPropertyUtils.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isAlias, isBoard, isClone, isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { isAsExpected } from '#common/elements/utils/expectedElement.ts';
import { losesMore } from '#common/elements/utils/handWork.ts';
import { isOvertakenPush } from '#common/elements/utils/overtakenPush.ts';
import { isInsideItself, isPlaceGone } from '#common/elements/utils/undoRules.ts';
import { isEditorByName } from '#common/permissions/permissionResolver.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { anyFields, contentText, flag, lenient, listOf, optional, record, text } from '../../parsers.ts';
import {
  answerForMovedClones,
  attachClones,
  type DetachedClones,
  detachUnvouchedClones,
} from '../clones/detachClones.ts';
import { refreshHasClones } from '../clones/hasClones.ts';
import type { Replaced } from '../editLog/editLog.ts';
import { compareOnlookers } from '../editLog/onlookers.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { NOT_DELETED } from '../elementStore/frame.ts';
import { MAX_FILED } from '../elementStore/limitReading.ts';
import type { ActionContext, ActionHandler } from '../socket/actionHandler.ts';
import { createAudience, type EntryRelay, getHomeBoardIds, relayEntries } from './audience.ts';
import {
  type ChangeContext,
  findElement,
  findRemovable,
  findWithinReach,
  isThrownAwayByOthers,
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
import { createGround } from './ground.ts';
import { bringsNewEditors, noteOrigin, takesSharedBoard } from './newEditors.ts';
import { getSince, isPlaceHeld } from './overtaken.ts';
import { isFeedbackShown, mayTakeAway } from './takingAway.ts';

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

/** The element, for who may take it to the place. */
function findMovable(context: ChangeContext, id: ElementId, { parentId }: ElementLocation) {
  const element = findRemovable(context, id);
  const parent = findElement(context.elements, getBoardIdFromTrashId(parentId));
  requireBits(context, parent._id, getRequiredSavePermission(element.elementType));
  return element;
}

const leavesBoard = ({ elements }: ChangeContext, { _id, elementType }: StoredElement, location: ElementLocation) =>
  isLocationInTrash(location) ||
  elements.getNearestBoardId(location.parentId) !== getContainingBoardId(elements, _id) ||
  !isFeedbackShown(elementType, elements.getRow(location.parentId)?.elementType, location);

const isHeldBack = (context: ChangeContext, element: StoredElement, requested: ElementLocation) =>
  isPlaceGone(createGround(context), element._id, requested) ||
  isThrownAwayByOthers(context, element) ||
  bringsNewEditors(context, element, requested) ||
  takesSharedBoard(context, element, requested) ||
  (leavesBoard(context, element, requested) && !mayTakeAway(context, element));

/** So many clones are looked at in far less than the time for which others may wait. */
const MAX_REFRESHED = 500;

/** A board can hold tens of thousands of clones. Those beyond the first are left to the chores. */
function refreshOriginalsWithin(context: ChangeContext, id: ElementId) {
  const originalIds = context.elements.getOriginalIdsWithin(id);
  for (const originalId of originalIds.slice(0, MAX_REFRESHED)) refreshHasClones(context, originalId);
  if (originalIds.length > MAX_REFRESHED) context.chores.noteClonesWithin(id);
}

function storeMove(context: ChangeContext, id: ElementId, requested: ElementLocation): EntryRelay | undefined {
  const { elements } = context;
  const element = findMovable(context, id, requested);
  if (isDeleted(element)) return undefined;
  const isInPlace = requested.parentId === element.location?.parentId && elements.getRow(id)?.state === 'PRESENT';
  if (!isInPlace) context.countContents(id);
  if (isHeldBack(context, element, requested)) {
    context.noteLeftOut(id, true);
    return undefined;
  }

  const location = requirePlace(context, element, requested);
  const sourceBoardId = getContainingBoardId(elements, id);
  const moved = saveEdited(context, { ...element, location });
  const destinationBoardId = getContainingBoardId(elements, id);

  // Only a move to another parent can take the element, and the clones in it, into or out of the trash.
  if (location.parentId !== element.location?.parentId) refreshOriginalsWithin(context, id);
  if (sourceBoardId !== destinationBoardId) {
    keepOwnersAccess(context, moved, sourceBoardId, destinationBoardId);
    if (isContainerType(element)) noteOrigin(context, element);
  }

  const channels = [sourceBoardId, ...getHomeBoardIds(elements, id)];
  return (receiver) => {
    if (!channels.some(receiver.hears)) return undefined;
    const from = receiver.canRead(sourceBoardId) ? element.location : undefined;
    return { entry: { id, location, from }, activity: { sourceBoardId, destinationBoardId } };
  };
}

/**
 * Under this name the log keeps which synced copies a move has taken out of step, and from where: an undo that brings the
 * element back there brings them back into step.
 */
const COPIES = 'copies';

type TakenCopies = { boardId?: ElementId; copies?: DetachedClones };

/** Clones are looked at only after the last move, since they may travel together with their original. */
function withClonesChecked<Result>(context: ChangeContext, ids: ElementId[], move: () => Result) {
  const { editLog, elements, maker } = context;
  const sources = ids.map((id) => ({ id, sourceId: getContainingBoardId(elements, id) }));
  const result = move();
  for (const { id, sourceId } of sources) {
    const boardId = getContainingBoardId(elements, id);
    if (boardId === sourceId) continue;
    const taken = (maker?.isReplay ? editLog.getReplaced(id, maker)[COPIES] : undefined) as TakenCopies | undefined;
    const hasNewOwner = getOwnerId(elements, boardId) !== getOwnerId(elements, sourceId);
    const copies = { ...detachUnvouchedClones(context, id), ...(hasNewOwner && answerForMovedClones(context, id)) };
    if (taken?.copies && taken.boardId === boardId) attachClones(context, taken.copies);
    if (!isEmptyObject(copies))
      noteEdit(context, { id, fields: [COPIES], isWork: false }, { [COPIES]: { boardId: sourceId, copies } });
    // What lies in it may be open to others by now.
    context.chores.noteClonesWithin(id);
  }
  return result;
}

/** Checks and stores one move. Both boards hear of it. A deleted element stays where it is. */
export const moveElement = (context: ChangeContext, id: ElementId, requested: ElementLocation) =>
  withClonesChecked(context, [id], () => storeMove(context, id, requested));

/** Whoever may not look into a board's trash was not told what others have changed about an element there. */
function tellReadersOfRestored({ elements, announce }: ActionContext, ids: readonly ElementId[]) {
  const restored = ids.flatMap((id) => {
    const element = findElement(elements, id);
    return isBoard(element) ? element : [element, ...getDescendants(elements, id, (each) => !isBoard(each))];
  });
  const originals = restored.filter(isClone).flatMap(({ content }) => elements.get(content?.linkTo ?? '') ?? []);
  const relays = [...restored, ...originals].map(({ _id: id, content, meta }): EntryRelay => {
    const findBoardId = createAudience(elements, id);
    return (receiver) => {
      const { lookup, holder } = receiver.getReader();
      const boardId = isEditorByName(lookup, id, holder.userId) ? undefined : findBoardId(receiver);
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
  boardId: optional(text),
  autoPush: lenient(flag),
  knownWork: optional(listOf(contentText)),
  expected: parseExpected,
});

type Move = ReturnType<typeof parseMove>;

/** Whether the element would take along into the trash what the sender does not know of. */
function takesMore({ elements, countContents }: ActionContext, id: ElementId, { location, knownWork }: Move) {
  if (!knownWork || !isLocationInTrash(location)) return false;
  countContents(id);
  // Windows say what they know only of tasks and lines, which never hold so much.
  if (elements.countWithin(id, NOT_DELETED) > MAX_FILED) return true;
  const taken = [findElement(elements, id), ...getDescendants(elements, id)];
  return taken.some((element) => losesMore(element, undefined, knownWork));
}

/**
 * Whether the element would come into itself, since somebody has put the place that it is moved to into it. No window asks
 * for that otherwise, and each says where the element comes from.
 */
const isCrossed = (context: ActionContext, { id, from, location }: Move) =>
  from !== undefined && isInsideItself(createGround(context), id, location);

/** Whether the list that an element is moved to has left the board on which the sender's window saw it. */
const hasPlaceLeft = ({ elements }: ActionContext, { location, boardId }: Move) =>
  !!boardId && !isLocationInTrash(location) && elements.getNearestBoardId(location.parentId) !== boardId;

/** An undo gives back the place that its step had replaced, though its window may not have heard of that one. */
function getReplacedPlace({ location }: Move, replaced: Replaced): ElementLocation {
  const place = (replaced[PLACE] ?? location) as ElementLocation;
  return place.parentId === location.parentId && place.section === location.section ? place : location;
}

export const handleMove: ActionHandler = (action, context) => {
  const moves = listOf(anyFields)(action.moves)
    .filter(({ noSync }) => !noSync)
    .map(parseMove);
  const applyMove = (move: Move): EntryRelay | undefined => {
    const { id, autoPush, expected, boardId = '' } = move;
    const stored = expected
      ? findWithinReach(context, id, true, () => findMovable(context, id, move.location))
      : findRemovable(context, id);
    if (!stored) return undefined;
    const isTrashed = context.elements.getRow(id)?.state === 'TRASHED';
    const isStray = hasPlaceLeft(context, move);
    // What has only made way goes back only from where it went to.
    const isKnown = !autoPush && (expected || context.maker?.isReplay);
    const { written, replaced = {} } = isKnown ? getSince(context, id) : {};
    const isOvertaken =
      (expected && !isPlaceHeld(stored, expected.location, written)) ||
      getContentKeys(expected?.changes ?? {}).some((key) => !isAsExpected(stored, expected?.changes ?? {}, key)) ||
      (isStray && !isTrashed && !expected) ||
      isCrossed(context, move) ||
      takesMore(context, id, move);
    if (isOvertaken || isOvertakenPush(move, stored.location)) {
      if (isOvertaken) context.noteLeftOut(id, !autoPush);
      return undefined;
    }
    // What comes out of the trash stays on its board, wherever its column has gone meanwhile.
    const location = isStray && isTrashed ? getEndOfList(context.elements, boardId) : getReplacedPlace(move, replaced);
    if (!isEqual(location, move.location)) context.noteLeftOut(id);
    const isWork = location.parentId !== stored.location?.parentId;
    const readersBefore = isWork ? compareOnlookers(context, stored, location.parentId)?.before : undefined;
    const relay = storeMove(context, id, location);
    if (relay && !autoPush)
      noteEdit(context, { id, fields: [PLACE], isWork }, { [PLACE]: stored.location }, readersBefore);
    return (receiver) => {
      const seen = relay?.(receiver);
      return seen && { ...seen, entry: { ...seen.entry, autoPush } };
    };
  };
  const movedIds = uniq(moves.map(({ id }) => id));
  const trashedIds = movedIds.filter((id) => context.elements.getRow(id)?.state === 'TRASHED');
  const relays = withClonesChecked(context, movedIds, () =>
    moves.map((move) => context.limitTime(() => applyMove(move))),
  );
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
