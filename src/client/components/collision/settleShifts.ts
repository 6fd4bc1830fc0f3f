// Two people can push the same notes at once, and neither window knows yet what the other one is typing. So what comes
// from elsewhere may leave notes on each other. Once all is at rest, the window that has made the upper one grow or give
// way moves the lower one on.
import { debounce, groupBy, isEqual, minBy, once, sortBy } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementMove, ElementMoveMultiAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { ELEMENTS_LOAD } from '#common/elements/elementsConstants.ts';
import { getCanvasElementBoxes, type PlaneArea } from '../../canvas/layout/elementBoxes.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import type { AppMiddlewareApi, AppThunk, RootState } from '../../store/storeTypes.ts';
import { getDraggedIds } from '../../utils/dnd/draggingSelector.ts';
import { getEditedElementIds } from '../../utils/socket/editedElementIds.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { overlaps } from './calculateCollisionMoves.ts';
import { answeredIds, canShift, getNeighbours, makeWayFor } from './collisionActions.ts';
import { getTypingTransactionId, HEIGHT_CHANGING_TYPES } from './shiftCause.ts';

const REST_MS = 400;

/** In grid units: places are whole numbers, and heights are not. */
const TOLERANCE = 0.1;

type Cover = { upperId: string; lowerId: string };
type Areas = ReadonlyMap<string, PlaneArea>;

const getHandMoves = (action: AppAction) =>
  isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI) ? action.moves.filter(({ autoPush }) => !autoPush) : [];

const isShift = (action: AppAction) =>
  isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI) && action.moves.some(({ autoPush }) => autoPush);

/** What was missed during an outage comes as a load. */
const mayLayNotesOnEachOther = (action: AppAction) =>
  flattenBatch(action).some(
    (each) =>
      each.type === ELEMENTS_LOAD ||
      (Boolean(each.remote || each.isUndo || each.isRedo) && (isShift(each) || HEIGHT_CHANGING_TYPES.has(each.type))),
  );

const isCovering = (upper: PlaneArea, lower: PlaneArea) => upper.top <= lower.top && overlaps(lower, upper, -TOLERANCE);

const isCleared = (box: PlaneArea, other: PlaneArea) =>
  box.left < other.right && box.right > other.left && !overlaps(box, other, -TOLERANCE);

const isSamePlace = (area: PlaneArea | undefined, other: PlaneArea | undefined) =>
  !!area && area.left === other?.left && area.top === other.top;

const getBoxes = (state: RootState) =>
  new Map(
    getCanvasElementBoxes(state)
      .filter(({ isLine }) => !isLine)
      .map((box) => [box.id, box]),
  );

/** From the first change that comes from elsewhere until all lies still. */
type Unrest = { before: Areas; idsMovedByHand: Set<string>; isOwnReplay: boolean };

/** A measurement changes the boxes themselves. */
const copyAreas = (state: RootState): Areas => new Map([...getBoxes(state)].map(([id, box]) => [id, { ...box }]));

/** What stood in one column with something of this window's, and lies under it now. What a hand has put there stays. */
function findNewCovers(state: RootState, { before, idsMovedByHand }: Unrest): Cover[] {
  const inHand = new Set([...idsMovedByHand, ...getDraggedIds(state)]);
  const placed = [...getBoxes(state).values()].filter(({ id }) => before.has(id) && !inHand.has(id));
  const wasCleared = (...ids: [string, string]) => {
    const [upper, lower] = ids.map((id) => before.get(id));
    return !!upper && !!lower && isCleared(upper, lower);
  };
  return placed
    .filter(({ id }) => answeredIds.has(id))
    .flatMap((upper) =>
      placed
        .filter((lower) => lower !== upper && isCovering(upper, lower) && wasCleared(upper.id, lower.id))
        .map((lower) => ({ upperId: upper.id, lowerId: lower.id })),
    );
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

/** An undo alone gives back notes that lay on each other as they lay. */
const isOwnReplay = (action: AppAction) => flattenBatch(action).every(({ isUndo, isRedo }) => isUndo || isRedo);

/** To be told of every action that has been applied, with the state before it. */
export function createShiftSettler({ dispatch, getState }: AppMiddlewareApi) {
  const idsChangedElsewhere = new Set<string>();
  /** How all stood when something went into the trash, by its id. Others may grow over its place meanwhile. */
  const whenTrashed = new Map<string, Areas>();
  let unrest: Unrest | undefined;
  let lastCovers: Cover[] = [];

  function findAccidents(): Cover[] {
    if (!unrest) return [];
    const covers = findNewCovers(getState(), unrest);
    if (!unrest.isOwnReplay) return covers;
    return covers.filter(({ upperId, lowerId }) => [upperId, lowerId].some((id) => idsChangedElsewhere.has(id)));
  }

  const settleAtRest = debounce(() => {
    const covers = findAccidents();
    // What has moved on may lie on the next one. What cannot be moved stays as it is.
    const isDone = covers.length === 0 || isEqual(covers, lastCovers);
    lastCovers = isDone ? [] : covers;
    if (isDone) {
      unrest = undefined;
      return;
    }
    dispatch(settle(covers));
    settleAtRest();
  }, REST_MS);

  const begin = (before: RootState): Unrest =>
    (unrest ??= { before: copyAreas(before), idsMovedByHand: new Set(), isOwnReplay: true });

  /** Answers whether something is back from the trash where it was. */
  function noteHandMoves(moves: readonly ElementMove[], before: RootState) {
    const [old, now] = [before, getState()].map(getBoxes);
    const copyBefore = once(() => copyAreas(before));
    let isBack = false;
    for (const { id } of moves) {
      const [box, areas] = [now.get(id), whenTrashed.get(id)];
      if (!box) {
        if (old.has(id)) whenTrashed.set(id, copyBefore());
        continue;
      }
      whenTrashed.delete(id);
      if (areas && isSamePlace(areas.get(id), box)) {
        const present = begin(before).before;
        const unmoved = [...areas].filter(([each, area]) => each === id || isSamePlace(area, present.get(each)));
        begin(before).before = new Map([...present, ...unmoved]);
        isBack = true;
      } else unrest?.idsMovedByHand.add(id);
    }
    return isBack;
  }

  return (action: AppAction, before: RootState) => {
    if (action.remote) for (const id of getEditedElementIds(action)) idsChangedElsewhere.add(id);
    const moves = flattenBatch(action).flatMap(getHandMoves);
    const mayCover = answeredIds.size > 0 && mayLayNotesOnEachOther(action);
    if (!(mayCover || moves.length > 0) || !canShift(getState())) return;
    const isBack = moves.length > 0 && noteHandMoves(moves, before);
    if (!mayCover && !isBack) return;
    begin(before).isOwnReplay &&= isOwnReplay(action);
    settleAtRest();
  };
}
