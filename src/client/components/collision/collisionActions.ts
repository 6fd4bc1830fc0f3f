import type { ElementMove } from '#common/elements/elementActionTypes.ts';
import { ElementMoveOperation } from '#common/elements/elementConstants.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getLineEnd, getLineStart, getLocation, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAnnotation } from '#common/elements/utils/elementTypeUtils.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { getCanvasElementBoxes, getElementBox } from '../../canvas/layout/elementBoxes.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { moveElements } from '../../element/actions/elementMoveActions.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { canMoveElement } from '../../element/dnd/draggedElements.ts';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getIsFeatureEnabledForCurrentUser, makeGetCurrentUserSetting } from '../../user/currentUserSelector.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { type BoxChange, calculateCollisionMoves, type Neighbour, type Shift } from './calculateCollisionMoves.ts';
import { answerFor, MAX_ANSWERED_MOVES } from './clearNeighbours.ts';
import { collisionDetectionManager } from './collisionDetectionManager.ts';
import { getCollisionElementOriginalLocationY } from './collisionSelector.ts';
import { getRecentChange, getTypingTransactionId } from './shiftCause.ts';

const MAX_ELEMENTS = 150;
const LINE_STRIP_PX = 12;

const hasNoLimit = getIsFeatureEnabledForCurrentUser(ExperimentId.disableAutoShiftLimit);
const getPushCardsSetting = makeGetCurrentUserSetting('pushCards');

/** In grid units, for a level line with two free ends: a divider. Other lines are never shifted. */
function getDividerWidth(line: ImQVElement) {
  const [start, end] = [getLineStart(line), getLineEnd(line)];
  const isDivider = start && end && !start.elementId && !end.elementId && start.y === end.y;
  return isDivider ? Math.abs((end.x ?? 0) - (start.x ?? 0)) : 0;
}

export function getNeighbours(state: RootState): Neighbour[] {
  const permissions = getCurrentBoardPermissions(state);
  const stripHeight = LINE_STRIP_PX / getGridSize(state);

  return getCanvasElementBoxes(state)
    .map(({ id, element, isLine, left, top, right, bottom }) => ({
      id,
      isLine,
      left,
      top,
      right: isLine ? left + getDividerWidth(element) : right,
      bottom: isLine ? top + stripHeight : bottom,
      isMovable: !isAnnotation(element) && canMoveElement(element, permissions),
      originalTop: getCollisionElementOriginalLocationY(state, { elementId: id }),
    }))
    .filter(({ left, top, right, bottom }) => right > left && bottom > top);
}

/** They stand elsewhere for everybody else, so the service could not tell where a push has found them. */
const idsShiftedHereOnly = new Set<string>();

function toMove(state: RootState, { id, top, saveOriginalLocation }: Shift): ElementMove[] {
  const from = getLocation(getElements(state).get(id));
  if (!from) return [];
  const location = { ...from, position: { ...from.position, y: top } };
  const autoPush = !idsShiftedHereOnly.has(id);
  return [{ id, from, location, autoPush, saveOriginalLocation, ...(top === from.position?.y && { noSync: true }) }];
}

type ShiftOptions = { neighbours?: readonly Neighbour[]; transactionId?: number; isLocal?: boolean };

/** The moves are no undo step: they join the given one. */
export const makeWayFor =
  (change: BoxChange, { neighbours, transactionId, isLocal }: ShiftOptions): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const boxes = neighbours ?? getNeighbours(state);
    const shifts = calculateCollisionMoves(change, {
      neighbours: boxes,
      gridSize: getGridSize(state),
      minTop: getCurrentBoardCanvasOrigin(state).y,
    });
    const moves = shifts.flatMap((shift) => toMove(state, shift));
    const sync = !isLocal && moves.some(({ noSync }) => !noSync);
    const answeredIds = new Set(moves.slice(0, MAX_ANSWERED_MOVES).map(({ id }) => id));
    for (const box of boxes) if (answeredIds.has(box.id)) answerFor(box, boxes);
    for (const { id } of moves) {
      if (isLocal) idsShiftedHereOnly.add(id);
      else idsShiftedHereOnly.delete(id);
    }
    unlessRefused(() =>
      dispatch(
        moveElements({ moves, moveOperation: ElementMoveOperation.COLLISION, silent: true, sync, transactionId }),
      ),
    );
  };

export function canShift(state: RootState) {
  const isSmall = getCanvasElementBoxes(state).length <= MAX_ELEMENTS;
  return getPushCardsSetting(state) && (isSmall || hasNoLimit(state));
}

type SizeChange = {
  elementId: string;
  /** In pixels at zoom 1, like `newSize`. None for an element that has just been slipped in. */
  previousSize?: Size | null;
  newSize: Size;
};

/** Moves the elements under one whose height has changed. */
export const shiftNeighbours =
  ({ elementId, previousSize, newSize, ...options }: SizeChange & ShiftOptions): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const element = getElements(state).get(elementId);
    if (!element || !isElementOnCanvas(element) || getParentId(element) !== getCurrentBoardId(state)) return;
    if (!canShift(state)) return;

    const gridSize = getGridSize(state);
    const { left, top } = getElementBox(element);
    const toArea = ({ width, height }: Size) => ({
      left,
      top,
      right: left + width / gridSize,
      bottom: top + height / gridSize,
    });
    const after = toArea(newSize);
    // A new element grows out of the lower edge of the one above it.
    const before = previousSize ? toArea(previousSize) : { ...after, top: top - 2, bottom: top - 1 };

    const neighbours = getNeighbours(state);
    answerFor({ id: elementId, ...before }, neighbours);
    dispatch(makeWayFor({ id: elementId, before, after }, { neighbours, ...options }));
  };

function isOrHolds(state: RootState, elementId: string, innerId: string) {
  const ids = new Set([innerId]);
  for (const id of ids) ids.add(getParentId(getElements(state).get(id)) ?? id);
  return ids.has(elementId);
}

/** To be told of every new measurement. Other people's changes move nothing here: their own clients see to that. */
export const checkCollisions =
  (change: SizeChange): AppThunk =>
  (dispatch, getState) => {
    const { elementId, previousSize, newSize } = change;
    const { enabled, temporarilyEnabled } = collisionDetectionManager;
    if (!enabled || newSize.height === 0) return;

    const recentChange = getRecentChange();
    const hasNewHeight = !!previousSize?.height && previousSize.height !== newSize.height;
    const isInserted = !previousSize && recentChange?.insertedId === elementId;
    if (!hasNewHeight && !isInserted) return;

    const editedId = getCurrentlyEditingId(getState());
    const typedId = editedId && isOrHolds(getState(), elementId, editedId) ? editedId : undefined;
    if (!typedId && !temporarilyEnabled && !recentChange) return;

    const transactionId = recentChange?.transactionId ?? getTypingTransactionId(typedId ?? elementId);
    // Not from inside the size observer, which cannot report in the same frame on what is moved there.
    setTimeout(() => dispatch(shiftNeighbours({ ...change, transactionId, isLocal: recentChange?.isLocal })));
  };
