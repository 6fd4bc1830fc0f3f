/*
 * Puts deleted, trashed or stranded elements back on a board, moves elements to another board, and
 * deletes them, all with the rights of the owner. A restore or move first passes one set of
 * checks, then chooses a location, and then goes through one function that either saves the
 * element anew or moves it in the ordinary way. The open windows are told after the writes.
 */
import { BoardSection } from '#common/boards/boardConstants.ts';
import { ELEMENT_DELETE, ELEMENT_FORCE_LOAD, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { readText } from '../../http/input.ts';
import { badRequest, notFound } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';
import { refreshOriginalsOf } from '../clones/hasClones.ts';
import { getVisibleLocation, relayEntries, relayToAudience } from '../elementChanges/audience.ts';
import { deleteWithContents, restoreContents } from '../elementChanges/deletedContents.ts';
import { requirePlace, toChangeContext } from '../elementChanges/elementChecks.ts';
import { getContainingBoardId, getEndOfList, saveEdited } from '../elementChanges/elementWrites.ts';
import { moveElement } from '../elementChanges/move.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import type { Relay } from '../socket/actionHandler.ts';
import { logAccess } from './accessLog.ts';
import { findOwnerId } from './elementInspection.ts';

/** A repair passes the checks of the owner's own change, and bears the staff member's name. */
export const withOwnersRights = (call: UserCall, ownerId: string) => ({
  ...toChangeContext(call),
  holder: { userId: ownerId },
});

/**
 * The relay is asked once per receiver and decides what that receiver learns. If it returns
 * nothing, that receiver gets no message.
 */
export function announce({ publisher }: UserCall, type: string, relay: Relay) {
  publisher.announce((receiver) => {
    const fields = relay(receiver);
    return fields && { ...fields, type, timestamp: Date.now() };
  });
}

/**
 * Gathers what a repair needs and refuses the cases in which none is possible. Erasing an element
 * leaves its row without content, so a deleted element without content has nothing to bring back.
 * A deleted element that still has content passes.
 */
function readRepair(call: UserCall, id = call.params.elementId ?? '') {
  const element = call.elements.get(id);
  if (!element) throw notFound('Element not found');
  const { location } = element;
  if (!location) throw badRequest('A root board stays where it is.');
  if (isDeleted(element) && !element.content) throw badRequest('This element has been deleted for good.');
  const ownerId = findOwnerId(call.elements, element);
  if (!ownerId) throw badRequest('This element has no owner.');
  return { element, location, ownerId };
}

type Repair = ReturnType<typeof readRepair>;

/**
 * A trash id is first turned into the id of its board, so an element in the trash of a living
 * board has not lost its parent. A parent that is itself deleted counts as lost.
 */
const hasLostParent = ({ elements }: UserCall, { parentId }: ElementLocation) => {
  const parent = elements.get(getBoardIdFromTrashId(parentId));
  return !parent || isDeleted(parent);
};

function putAt(
  call: UserCall,
  { element, location, ownerId }: Repair,
  requested: ElementLocation,
  withContents = true,
) {
  const context = withOwnersRights(call, ownerId);
  const { _id: id } = element;

  // A deleted element, or one without a living parent, is saved directly at its new place once
  // requirePlace has accepted that place. Any other element goes through moveElement, and the
  // resulting move is announced.
  if (isDeleted(element) || hasLostParent(call, location)) {
    call.db.transaction(() => {
      // The rest of the element is kept as it was, so a new location is enough to bring it back.
      // Its contents follow only if withContents is set.
      const restored = saveEdited(context, { ...element, location: requirePlace(context, element, requested) });
      refreshOriginalsOf(context, [restored, ...(withContents ? restoreContents(context, id) : [])]);
    });
  } else {
    const relay = call.db.transaction(() => moveElement(context, id, requested));
    announce(call, ELEMENT_MOVE_MULTI, relayEntries('moves', [relay]));
  }

  // The windows on that board may never have held the element, so they load the board anew.
  const boardId = getContainingBoardId(call.elements, id);
  call.publisher.publish([boardId], { type: ELEMENT_FORCE_LOAD, id: boardId });
  return {};
}

/** The section is not remembered: what has a place on a canvas goes back there, the rest to the end of the list. */
export function restoreShallow(call: UserCall) {
  const repair = readRepair(call);
  const { section, position: { x, y, score } = {} } = repair.location;
  if (section !== BoardSection.DELETED && section !== BoardSection.TRASH)
    throw badRequest('This element is neither deleted nor in the trash.');

  // The shallow restore needs the old parent as its target, so a lost one has to be refused here.
  // For putAt a lost parent is no obstacle.
  if (hasLostParent(call, repair.location)) throw badRequest('What it lay in is gone: restore it to the root board.');

  const parentId = getBoardIdFromTrashId(repair.location.parentId);
  // A numeric x alone is not enough, because the parent also has to be a board to have a canvas.
  // An element stored at (20, 0) then returns to (20, 0), while one without x goes to the end of
  // the list.
  const wasOnCanvas = typeof x === 'number' && isBoard(call.elements.get(parentId));
  const location = wasOnCanvas
    ? { parentId, section: BoardSection.CANVAS, position: { x, y, score } }
    : getEndOfList(call.elements, parentId);
  // The contents are not restored along with a deleted element, in contrast to the other repairs.
  return putAt(call, repair, location, false);
}

/**
 * The id is given when orphans are recovered one after another. Otherwise it comes from the route.
 */
export function restoreToRootBoard(call: UserCall, id?: string) {
  const repair = readRepair(call, id);
  const homeId = call.users.get(repair.ownerId)?.rootBoardId;
  if (!homeId) throw badRequest('The owner has no home board.');
  return putAt(call, repair, getEndOfList(call.elements, homeId));
}

export function moveToBoard(call: UserCall) {
  const boardId = readText(call.body, 'targetParentId') ?? '';
  if (!isBoard(call.elements.get(boardId))) throw badRequest('There is no board with this id.');
  const repair = readRepair(call);
  // The transaction of putAt runs inside this one, so an error in either undoes what both have
  // written.
  return call.db.transaction(() => {
    // Whoever reads that board reads the element from now on.
    logAccess(call, repair.element._id, `Moved to ${boardId}`);
    return putAt(call, repair, getEndOfList(call.elements, boardId));
  });
}

export function deleteElement(call: UserCall, element: StoredElement, ownerId: string) {
  const context = withOwnersRights(call, ownerId);
  const { _id: id, elementType } = element;
  call.db.transaction(() => refreshOriginalsOf(context, deleteWithContents(context, element)));
  // The location comes from the element as the caller passed it in, not from the store, where it
  // has been deleted by now. Each receiver gets only the location that is visible to them.
  const relay = relayToAudience(call.elements, id, (receiver) => ({
    id,
    elementType,
    location: getVisibleLocation(receiver, element),
  }));
  announce(call, ELEMENT_DELETE, relay);
  // A silent edit takes back the notifications that speak of the element.
  call.activity.emit('activity', { kind: 'EDIT', element, actorId: call.user._id, isSilent: true });
}
