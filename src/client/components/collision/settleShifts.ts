// Two people can push the same notes at once, and neither window knows yet what the other one is typing. So what comes
// from elsewhere may leave notes on each other. Once all is at rest, a window that has changed one of the two moves the
// lower one on. If several do, the service takes the first push, and drops those that knew the note elsewhere.
import { debounce, groupBy, minBy, sortBy } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementMove, ElementMoveMultiAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { ELEMENTS_LOAD } from '#common/elements/elementsConstants.ts';
import { isElementOnCanvas, isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import { getLocation, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { getCanvasElementBoxes, getElementBox } from '../../canvas/layout/elementBoxes.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { ElementsLoadAction } from '../../element/actions/elementLoadActions.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppMiddlewareApi, AppThunk, RootState } from '../../store/storeTypes.ts';
import { getDraggedIds } from '../../utils/dnd/draggingSelector.ts';
import { getEditedElementIds } from '../../utils/socket/editedElementIds.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { overlaps } from './calculateCollisionMoves.ts';
import {
  answerFor,
  forgetClearNeighbours,
  haveStoodClear,
  isAnsweredFor,
  isAnswering,
  isCovering,
  MAX_ANSWERED_MOVES,
  noteClearNeighbours,
} from './clearNeighbours.ts';
import { canShift, getNeighbours, makeWayFor } from './collisionActions.ts';
import { getTypingTransactionId, HEIGHT_CHANGING_TYPES } from './shiftCause.ts';

const REST_MS = 400;

type Cover = { upperId: string; lowerId: string };

const getBoxes = (state: RootState) =>
  new Map(
    getCanvasElementBoxes(state)
      .filter(({ isLine }) => !isLine)
      .map((box) => [box.id, box]),
  );

/** Without the boxes of a whole board, which are worked out anew for each state. */
function getBox(state: RootState, id: string) {
  const element = getElements(state).get(id);
  const isPlaced = isElementOnCanvas(element) && getParentId(element) === getCurrentBoardId(state);
  return element && isPlaced && !isLine(element) ? getElementBox(element) : undefined;
}

function findAccidents(state: RootState, isChangedElsewhere: (id: string) => boolean): Cover[] {
  const boxes = getBoxes(state);
  for (const id of getDraggedIds(state)) boxes.delete(id);
  const all = [...boxes.values()];
  const pairs = all
    .filter(({ id }) => isAnsweredFor(id))
    .flatMap((box) =>
      all
        .filter((other) => other !== box && (isCovering(box, other) || isCovering(other, box)))
        .filter((other) => haveStoodClear(box.id, other.id))
        // What this user alone has done lies as it does after every undo and redo.
        .filter((other) => isChangedElsewhere(box.id) || isChangedElsewhere(other.id))
        .map((other) => (isCovering(box, other) ? [box, other] : [other, box])),
    );
  return pairs.map(([upper, lower]) => ({ upperId: upper.id, lowerId: lower.id }));
}

const uncover =
  (upperId: string, lowerIds: ReadonlySet<string>): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const upper = getBoxes(state).get(upperId);
    const neighbours = getNeighbours(state);
    const covered = upper ? neighbours.filter((box) => lowerIds.has(box.id) && isCovering(upper, box)) : [];
    const highest = minBy(covered, ({ top }) => top);
    if (!upper || !highest || !canShift(state)) return;

    dispatch(
      makeWayFor(
        { id: upperId, before: { ...upper, bottom: highest.top - 1 }, after: upper },
        {
          // What somebody has put there by hand stays.
          neighbours: neighbours.map((box) =>
            overlaps(box, upper) && !lowerIds.has(box.id) ? { ...box, isMovable: false } : box,
          ),
          transactionId:
            getCurrentlyEditingId(state) === upperId
              ? getTypingTransactionId(upperId)
              : IGNORE_UNDO_REDO_TRANSACTION_ID,
        },
      ),
    );
  };

const settle =
  (covers: Cover[]): AppThunk =>
  (dispatch, getState) => {
    const boxes = getBoxes(getState());
    const byUpper = Object.entries(groupBy(covers, ({ upperId }) => upperId));
    // From the top down, so that an element's own place is final before it moves others.
    for (const [upperId, group] of sortBy(byUpper, [([id]) => boxes.get(id)?.top]))
      dispatch(uncover(upperId, new Set(group.map(({ lowerId }) => lowerId))));
  };

const getHandMoves = (action: AppAction) =>
  isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI) ? action.moves.filter(({ autoPush }) => !autoPush) : [];

/** What was missed during an outage comes as a load. */
const mayLayNotesOnEachOther = (action: AppAction) =>
  action.type === ELEMENTS_LOAD ||
  getHandMoves(action).length > 0 ||
  (Boolean(action.remote || action.isUndo || action.isRedo) &&
    (action.type === ELEMENT_MOVE_MULTI || HEIGHT_CHANGING_TYPES.has(action.type)));

/** Of an answer only what stood here before, and otherwise. */
function getIdsChangedElsewhere(action: AppAction, before: RootState, after: RootState) {
  if (!isAction<ElementsLoadAction>(action, ELEMENTS_LOAD)) return action.remote ? getEditedElementIds(action) : [];
  return Object.keys(action.elements).filter((id) => {
    const [old, now] = [before, after].map((state) => getElements(state).get(id));
    return old && (old.get('location') !== now?.get('location') || old.get('content') !== now?.get('content'));
  });
}

/** To be told of every action that has been applied, with the state before it. */
export function createShiftSettler({ dispatch, getState }: AppMiddlewareApi) {
  const idsChangedElsewhere = new Set<string>();

  const settleAtRest = debounce(() => {
    const before = getCanvasElementBoxes(getState());
    dispatch(settle(findAccidents(getState(), (id) => idsChangedElsewhere.has(id))));
    // What has moved on may lie on the next one. What cannot be moved stays as it is.
    if (getCanvasElementBoxes(getState()) !== before) return settleAtRest();

    const boxes = [...getBoxes(getState()).values()];
    for (const box of boxes) if (isAnsweredFor(box.id)) noteClearNeighbours(box, boxes);
  }, REST_MS);

  function noteHandMoves(moves: readonly ElementMove[], isRemote: boolean, before: RootState) {
    const places = moves.map(({ id, from = getLocation(getElements(before).get(id)) }) => ({
      ...{ id, from },
      ...{ oldBox: getBox(before, id), box: getBox(getState(), id) },
    }));
    const placed = places.filter(({ from, oldBox, box }) => {
      const hasMoved = box?.left !== oldBox?.left || box?.top !== oldBox?.top;
      // Back from the trash it stands where it stood, whatever has grown over that place.
      return box && hasMoved && !isLocationInTrash(from);
    });
    forgetClearNeighbours(placed.map(({ id }) => id));
    if (isRemote) return;

    const boxes = getBoxes(getState());
    const now = [...boxes.values()];
    for (const { id } of moves) boxes.delete(id);
    const old = [...boxes.values(), ...places.flatMap(({ oldBox }) => oldBox ?? [])];
    for (const { oldBox, box } of places.slice(0, MAX_ANSWERED_MOVES)) {
      if (oldBox) answerFor(oldBox, old);
      if (box) noteClearNeighbours(box, now);
    }
  }

  return (action: AppAction, before: RootState) => {
    const members = flattenBatch(action);
    const moves = members.flatMap(getHandMoves);
    const concernsUser = isAnswering() || (moves.length > 0 && !action.remote);
    if (!concernsUser || !members.some(mayLayNotesOnEachOther) || !canShift(getState())) return;

    for (const id of members.flatMap((member) => getIdsChangedElsewhere(member, before, getState())))
      idsChangedElsewhere.add(id);
    if (moves.length > 0) noteHandMoves(moves, !!action.remote, before);
    settleAtRest();
  };
}
