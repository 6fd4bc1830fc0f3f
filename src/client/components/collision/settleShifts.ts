// Two people can push the same notes at once, and neither window knows yet what the other one is typing. So a push from
// elsewhere may lay notes on each other. Once all is at rest, the window that has made the upper one grow or give way
// moves the lower one on.
import { debounce, groupBy, minBy, sortBy } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementMoveMultiAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { ELEMENTS_LOAD } from '#common/elements/elementsConstants.ts';
import { getCanvasElementBoxes, type PlaneArea } from '../../canvas/layout/elementBoxes.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import type { AppMiddlewareApi, AppThunk, RootState } from '../../store/storeTypes.ts';
import { getDraggedIds } from '../../utils/dnd/draggingSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { overlaps } from './calculateCollisionMoves.ts';
import { answeredIds, canShift, getNeighbours, makeWayFor } from './collisionActions.ts';
import { getTypingTransactionId } from './shiftCause.ts';

const REST_MS = 400;

/** In grid units: heights are no whole numbers, and places are. */
const TOLERANCE = 0.5;

type Cover = { upperId: string; lowerId: string };

const isShiftFromElsewhere = (action: AppAction) =>
  isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI) &&
  Boolean(action.remote || action.isUndo || action.isRedo) &&
  action.moves.some(({ autoPush }) => autoPush);

/** What was missed during an outage comes as a load. */
const mayLayNotesOnEachOther = (action: AppAction) =>
  answeredIds.size > 0 &&
  flattenBatch(action).some((each) => each.type === ELEMENTS_LOAD || isShiftFromElsewhere(each));

const isCovering = (upper: PlaneArea, lower: PlaneArea) => upper.top <= lower.top && overlaps(lower, upper, -TOLERANCE);

const getBoxes = (state: RootState) => new Map(getCanvasElementBoxes(state).map((box) => [box.id, box]));

function findNewCovers(before: RootState, after: RootState): Cover[] {
  const [known, boxes] = [getBoxes(before), getBoxes(after)];
  const isMoved = ({ id, left, top }: { id: string } & PlaneArea) => {
    const old = known.get(id);
    return !!old && (old.left !== left || old.top !== top);
  };
  const moved = new Set([...boxes.values()].filter((box) => !box.isLine && isMoved(box)));

  return [...answeredIds].flatMap((upperId) => {
    const [upper, oldUpper] = [boxes.get(upperId), known.get(upperId)];
    if (!upper || !oldUpper) return [];
    return [...(moved.has(upper) ? boxes.values() : moved)]
      .filter((lower) => lower !== upper && !lower.isLine && isCovering(upper, lower))
      .filter(({ id }) => known.has(id) && !isCovering(oldUpper, known.get(id) ?? oldUpper))
      .map(({ id }) => ({ upperId, lowerId: id }));
  });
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
    const draggedIds = getDraggedIds(getState());
    const atRest = covers.filter(({ lowerId }) => !draggedIds.includes(lowerId));
    const byUpper = Object.entries(groupBy(atRest, ({ upperId }) => upperId));
    // From the top down, so that an element's own place is final before it moves others.
    for (const [upperId, group] of sortBy(byUpper, [([id]) => boxes.get(id)?.top]))
      dispatch(uncover(upperId, new Set(group.map(({ lowerId }) => lowerId))));
  };

const getIdsMovedByHand = (action: AppAction) =>
  flattenBatch(action).flatMap((each) =>
    isAction<ElementMoveMultiAction>(each, ELEMENT_MOVE_MULTI)
      ? each.moves.filter(({ autoPush }) => !autoPush).map(({ id }) => id)
      : [],
  );

/** To be told of every action that has been applied, with the state before it. */
export function createShiftSettler({ dispatch, getState }: AppMiddlewareApi) {
  let covers: Cover[] = [];
  const settleAtRest = debounce(() => dispatch(settle(covers.splice(0))), REST_MS);

  return (action: AppAction, before: RootState) => {
    if (covers.length > 0) {
      const movedIds = getIdsMovedByHand(action);
      covers = covers.filter(({ lowerId }) => !movedIds.includes(lowerId));
    }
    if (!mayLayNotesOnEachOther(action)) return;
    covers.push(...findNewCovers(before, getState()));
    if (covers.length > 0) settleAtRest();
  };
}
