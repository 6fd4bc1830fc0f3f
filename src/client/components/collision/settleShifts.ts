// Two people can change a board at once, and neither window knows yet what the other one is doing. So what comes from
// elsewhere may lay notes on each other that nobody has put there. The service takes one edit after the other: the window
// with the later one still waits for its answer when the first arrives, sees both, and moves the lower note on.
import { compact, debounce, difference, minBy, partition, pick, sortBy } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type {
  ElementCreateAction,
  ElementMove,
  ElementMoveMultiAction,
  ElementSetTypeAction,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
  RICH_TEXT_KEYS,
} from '#common/elements/elementConstants.ts';
import { ELEMENTS_LOAD } from '#common/elements/elementsConstants.ts';
import { isElementOnCanvas, isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import { getContentField, getModifiedBy, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getElementBox, type PlaneArea } from '../../canvas/layout/elementBoxes.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { ElementsLoadAction } from '../../element/actions/elementLoadActions.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppDispatch, AppMiddlewareApi, AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getDraggedIds } from '../../utils/dnd/draggingSelector.ts';
import { getEditedElementIds } from '../../utils/socket/editedElementIds.ts';
import { getSavedState } from '../../utils/socket/saveCheck.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getUndoRedoState } from '../../utils/undoRedo/undoRedoSelector.ts';
import { forgetBoard, isAccident, known } from './accidents.ts';
import { areOnEachOther, type BoxChange } from './calculateCollisionMoves.ts';
import { canShift, getNeighbours, shiftFor } from './collisionActions.ts';
import { getTypingTransactionId } from './shiftCause.ts';

const REST_MS = 400;
/** After an outage, what was missed comes some time after the last answer. */
const DUTY_MS = 1000;

const getSolidNeighbours = (state: RootState) =>
  getNeighbours(state).filter(({ isLine, isLoose }) => !isLine && !isLoose);

const uncover =
  (upperId: string, lowerIds: ReadonlySet<string>): AppThunk =>
  (dispatch, getState) => {
    const boxes = getSolidNeighbours(getState());
    const upper = boxes.find(({ id }) => id === upperId);
    const covered = boxes.filter(
      (box) => upper && lowerIds.has(box.id) && upper.top <= box.top && areOnEachOther(upper, box),
    );
    const highest = minBy(covered, ({ top }) => top);
    if (!upper || !highest) return;

    const isTyped = getCurrentlyEditingId(getState()) === upperId;
    const transactionId = isTyped ? getTypingTransactionId(upperId) : IGNORE_UNDO_REDO_TRANSACTION_ID;
    const before = { ...upper, bottom: highest.top - 1 };
    dispatch(shiftFor({ id: upperId, before, after: upper, coveredIds: lowerIds }, { transactionId }));
  };

const settle = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const boxes = getSolidNeighbours(state);
  const draggedIds = getDraggedIds(state);
  const standing = [...boxes, ...known.goneBoxes.values()];
  known.accidents = known.accidents.filter((pair) => {
    const [one, other] = standing.filter(({ id }) => pair.includes(id));
    return one && other && areOnEachOther(one, other);
  });
  if (known.accidents.length === 0 || !canShift(state)) return;

  // From the top down, so that an element's own place is final before it moves others. Of two at the same height, every
  // window moves the same one.
  for (const { id } of sortBy(boxes, ['top', 'id'])) {
    const pairs = known.accidents.filter(
      (pair) => pair.includes(id) && !pair.some((each) => draggedIds.includes(each)),
    );
    if (pairs.length > 0) dispatch(uncover(id, new Set(pairs.flat().filter((each) => each !== id))));
  }
  // What was shifted may lie on the next one. What cannot be moved stays as it is.
  if (getElements(getState()) !== getElements(state)) settleAtRest(dispatch);
};

const settleAtRest = debounce((dispatch: AppDispatch) => dispatch(settle()), REST_MS);

/** To be told of boxes that have changed, but not by this user's hand. */
export const noteAccidents =
  (changes: readonly BoxChange[], isByOwnPush = false): AppThunk =>
  (dispatch, getState) => {
    if (known.ownIds.size === 0 || known.othersBoxes.size === 0) return;
    const formerBoxes = new Map(changes.map(({ id, before }) => [id, before]));
    // An own shift has taken along all that it found, but not what was gone at the time.
    const present = changes.length > 0 && !isByOwnPush ? getSolidNeighbours(getState()) : [];
    const standing = [...present, ...known.goneBoxes.values()];

    // Below a pile that is moved as a whole the shift ends, so what that comes to lie on is no accident.
    const isInPile = ({ id, before, after }: BoxChange) =>
      changes.some(
        (each) => each.id !== id && areOnEachOther(each.before, before) && areOnEachOther(each.after, after),
      );

    for (const change of changes) {
      const { id, before, after, stayingIds } = change;
      if (isInPile(change)) continue;
      for (const other of standing) {
        if (stayingIds?.has(other.id)) continue;
        const isNew = areOnEachOther(after, other) && !areOnEachOther(before, formerBoxes.get(other.id) ?? other);
        const isOfBoth = [known.ownIds, known.othersBoxes].every((ids) => ids.has(id) || ids.has(other.id));
        if (isNew && other.id !== id && isOfBoth && !known.pilesOnFolded.get(id)?.includes(other.id))
          known.accidents.push([id, other.id]);
      }
    }
    if (known.accidents.length > 0) settleAtRest(dispatch);
  };

/** What an undo has to leave on the canvas may stand where it brings others back to. */
export const partFromReturned =
  (stayingIds: string[], returnedIds: string[]): AppThunk =>
  (dispatch, getState) => {
    if (!canShift(getState())) return;
    for (const id of returnedIds.filter((each) => getBox(getState(), each)))
      for (const stayingId of stayingIds) known.accidents.push([stayingId, id]);
    settleAtRest(dispatch);
  };

/** The former box of an element that is measured for the first time since it came back. */
export function takeReturnedBox(id: string) {
  const box = known.returnedBoxes.get(id);
  known.returnedBoxes.delete(id);
  return box;
}

/** Without the boxes of a whole board, which are worked out anew for each state. */
function getBox(state: RootState, id: string) {
  const element = getElements(state).get(id);
  const isInView = isElementOnCanvas(element) && getParentId(element) === getCurrentBoardId(state);
  return element && isInView ? getElementBox(element) : undefined;
}

/** What was missed during an outage comes as a load. */
function getIdsChangedElsewhere(action: AppAction, before: RootState, after: RootState) {
  const isLoad = isAction<ElementsLoadAction>(action, ELEMENTS_LOAD);
  const ids = isLoad ? Object.keys(action.elements) : action.remote ? getEditedElementIds(action) : [];
  return ids.filter((id) => {
    const [old, now] = [before, after].map((state) => getElements(state).get(id));
    if (!old || !now) return false;
    // The service completes a picture in nobody's name. Of two people's words in one text, it names the later author.
    const hasNewWords = RICH_TEXT_KEYS.some((key) => getContentField(old, key) !== getContentField(now, key));
    const isEdited = old.get('content') !== now.get('content') && getModifiedBy(now) !== getCurrentUserId(after);
    return hasNewWords || isEdited || old.get('location') !== now.get('location');
  });
}

const hasMoved = (box: PlaneArea, other?: PlaneArea) => box.left !== other?.left || box.top !== other.top;

/** Where an element lies on one that others have changed, in the first state, and stands elsewhere in the other. */
function getMeetings(ids: string[], state: RootState, otherState: RootState) {
  const boxes = known.othersBoxes.size > 0 ? compact(ids.map((id) => getBox(state, id))) : [];
  const moved = boxes.filter((box) => hasMoved(box, getBox(otherState, box.id)));
  if (moved.length === 0) return [];
  return [...known.othersBoxes].flatMap(([otherId, former]) => {
    const other = getBox(state, otherId);
    if (!other) return [];
    return moved.flatMap((box) => (box.id !== otherId && areOnEachOther(box, other) ? [{ box, other, former }] : []));
  });
}

/** What this user takes off an element that others have changed may lie on it again when that is undone. */
function allowPiles(ids: string[], before: RootState, after: RootState) {
  for (const { box, other } of getMeetings(ids, before, after))
    if (!isAccident(box.id, other.id)) known.othersBoxes.set(other.id, other);
}

/** An undo or redo puts elements to where there was room. Since then, somebody may have written in what stands there. */
const partFromGrown =
  (ids: string[], before: RootState): AppThunk =>
  (dispatch, getState) => {
    for (const { box, other, former } of getMeetings(ids, getState(), before))
      if (former && !areOnEachOther(box, former)) known.accidents.push([other.id, box.id]);
    if (known.accidents.length > 0) settleAtRest(dispatch);
  };

function noteOwnChanges(ids: string[], state: RootState, savedState: RootState) {
  const editedId = getCurrentlyEditingId(state);
  if (editedId || getElements(savedState) !== getElements(state)) known.dutyEnd = Infinity;
  else if (known.dutyEnd === Infinity) known.dutyEnd = Date.now() + DUTY_MS;
  else if (Date.now() > known.dutyEnd) known.ownIds.clear();
  for (const id of compact([...ids, editedId])) known.ownIds.add(id);
}

const getMoves = (action: AppAction) =>
  isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI) ? action.moves : [];

function getFoldedIds(action: AppAction) {
  if (isAction<ElementSetTypeAction>(action, ELEMENT_SET_TYPE)) return [action.id];
  if (!isAction<ElementUpdateAction>(action, ELEMENT_UPDATE)) return [];
  return action.updates.filter(({ changes }) => changes && 'collapsed' in changes).map(({ id }) => id);
}

function notePile(id: string, state: RootState) {
  const box = getBox(state, id);
  if (!box) return;
  const others = getSolidNeighbours(state).filter((other) => other.id !== id && areOnEachOther(box, other));
  const otherIds = others.map((other) => other.id);
  known.pilesOnFolded.set(id, difference(otherIds, known.accidents.flat()));
}

const getCreatedIds = (actions: AppAction[]) =>
  actions.filter((action) => isAction<ElementCreateAction>(action, ELEMENT_CREATE)).map(({ id }) => id);

/** Two people may put something new in the same free place before either has heard of the other. */
const partNewcomers =
  (newIds: string[], crossedSteps: readonly number[] = []): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    if (newIds.length === 0 || crossedSteps.length === 0 || !canShift(state)) return;
    const transactions = getUndoRedoState(state).get('transactions');
    const crossing = crossedSteps.flatMap((step) => transactions.get(step)?.toArray() ?? []);
    const ownIds = getCreatedIds(crossing.flatMap(({ redo }) => (redo ? flattenBatch(redo) : [])));
    const boxes = getSolidNeighbours(state);
    const partedIds = known.accidents.flat();
    for (const own of boxes.filter(({ id }) => ownIds.includes(id))) {
      const others = boxes.filter((box) => box !== own && areOnEachOther(own, box) && !partedIds.includes(box.id));
      // What lies on something else as well, as a copy on its original, was laid there.
      if (others.every(({ id }) => newIds.includes(id)))
        known.accidents.push(...others.map(({ id }) => [own.id, id] as const));
    }
    if (known.accidents.length > 0) settleAtRest(dispatch);
  };

/** To be told of every action that has been applied, with the state before it. */
export function followChanges({ dispatch, getState }: AppMiddlewareApi, action: AppAction, before: RootState) {
  const state = getState();
  if (getCurrentBoardId(state) !== getCurrentBoardId(before)) forgetBoard();
  const members = flattenBatch(action);
  const moves = members.flatMap(getMoves);
  const changedElsewhere = members.flatMap((member) => getIdsChangedElsewhere(member, before, state));
  const isOwn = !action.remote && changedElsewhere.length === 0;

  const isReplay = isOwn && (action.isUndo || action.isRedo);
  if (isOwn && !isReplay) for (const id of members.flatMap(getFoldedIds)) notePile(id, before);

  const editedIds = isOwn ? getEditedElementIds(action) : [];
  const pushedIds = moves.filter(({ autoPush }) => autoPush).map(({ id }) => id);

  noteOwnChanges(editedIds, state, getSavedState(getState));
  allowPiles(difference(editedIds, pushedIds), before, state);
  for (const id of changedElsewhere) if (!known.othersBoxes.has(id)) known.othersBoxes.set(id, getBox(before, id));

  const changes = [...new Set([...moves.map(({ id }) => id), ...changedElsewhere])].flatMap((id): BoxChange[] => {
    const [box, now] = [getBox(before, id), getBox(state, id)];
    const old = box ?? known.goneBoxes.get(id);
    if (old && now && !box) known.returnedBoxes.set(id, old);
    if (now) known.goneBoxes.delete(id);
    else if (box) known.goneBoxes.set(id, pick(box, ['id', 'left', 'top', 'right', 'bottom']));
    return old && now && hasMoved(old, now) ? [{ id, before: old, after: now }] : [];
  });
  // Only a hand moves anything sideways, also where nothing else is known of the move. But nobody chooses the place at which
  // something comes back from the trash, though this window may not have seen it go.
  const isByHand = ({ id, from, autoPush }: ElementMove) =>
    !autoPush && getBox(before, id) && getBox(state, id) && !isLocationInTrash(from);
  const byHand = new Set(moves.filter(isByHand).map(({ id }) => id));
  const [placed, shifted] = partition(
    changes,
    (change) => byHand.has(change.id) || change.before.left !== change.after.left,
  );
  known.accidents = known.accidents.filter((pair) => !placed.some(({ id }) => pair.includes(id)));
  const isByOwnPush = isOwn && !isReplay;
  if (!isByOwnPush || shifted.length > 0) dispatch(noteAccidents(shifted, isByOwnPush));
  if (isReplay) dispatch(partFromGrown(editedIds, before));
  dispatch(partNewcomers(getCreatedIds(members), action.crossedSteps));
}
