import type { ElementMove } from '#common/elements/elementActionTypes.ts';
import { ElementMoveOperation } from '#common/elements/elementConstants.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getLocation, getParentId, getYPosition } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAnnotation } from '#common/elements/utils/elementTypeUtils.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import {
  type ElementBox,
  getCanvasElementBoxes,
  getElementBox,
  type PlaneArea,
} from '../../canvas/layout/elementBoxes.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { moveElements } from '../../element/actions/elementMoveActions.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { canMoveElement } from '../../element/dnd/draggedElements.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getIsFeatureEnabledForCurrentUser, makeGetCurrentUserSetting } from '../../user/currentUserSelector.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { isAccident, known } from './accidents.ts';
import {
  areOnEachOther,
  type BoxChange,
  calculateCollisionMoves,
  type Neighbour,
  type Shift,
} from './calculateCollisionMoves.ts';
import { getCollisionElementOriginalLocationY } from './collisionSelector.ts';
import { getLastStepOf } from './shiftCause.ts';

const MAX_ELEMENTS = 150;
const LINE_STRIP_PX = 12;

const hasNoLimit = getIsFeatureEnabledForCurrentUser(ExperimentId.disableAutoShiftLimit);
const getPushCardsSetting = makeGetCurrentUserSetting('pushCards');

/** Of a line only the free ends count: the others stay with what they are joined to. */
function getArea({ freeEnds, left, top, right, bottom }: ElementBox): PlaneArea {
  if (!freeEnds) return { left, top, right, bottom };
  return {
    left: Math.min(...freeEnds.map((end) => end.left)),
    top: Math.min(...freeEnds.map((end) => end.top)),
    right: Math.max(...freeEnds.map((end) => end.right)),
    bottom: Math.max(...freeEnds.map((end) => end.bottom)),
  };
}

const isDivider = ({ freeEnds = [] }: ElementBox) => freeEnds.length === 2 && freeEnds[0].top === freeEnds[1].top;

export function getNeighbours(state: RootState): Neighbour[] {
  const permissions = getCurrentBoardPermissions(state);
  const stripHeight = LINE_STRIP_PX / getGridSize(state);

  return getCanvasElementBoxes(state)
    .map((box) => {
      const { id, element, isLine } = box;
      const area = getArea(box);
      return {
        id,
        isLine,
        ...area,
        bottom: isDivider(box) ? area.top + stripHeight : area.bottom,
        isMovable: canMoveElement(element, permissions),
        isLoose: isAnnotation(element) || (isLine && !isDivider(box)),
        originalTop: getCollisionElementOriginalLocationY(state, { elementId: id }),
      };
    })
    .filter(({ isLine, left, top, right, bottom }) => (isLine ? right >= left : right > left && bottom > top));
}

/** They stand elsewhere for everybody else, so the service could not tell where a shift has found them. */
const idsShiftedHereOnly = new Set<string>();

function toMove(state: RootState, { id, distance, saveOriginalLocation }: Shift): ElementMove[] {
  const element = getElements(state).get(id);
  const from = getLocation(element);
  if (!from) return [];
  const location = { ...from, position: { ...from.position, y: (getYPosition(element) ?? 0) + distance } };
  const autoPush = !idsShiftedHereOnly.has(id);
  return [{ id, from, location, autoPush, saveOriginalLocation, ...(distance === 0 && { noSync: true }) }];
}

type ShiftOptions = { transactionId?: number; isLocal?: boolean };

/** The moves are no undo step: they join the one that has caused them, or else the last one of what they move. */
export const shiftFor =
  (change: BoxChange, { transactionId: causeId, isLocal }: ShiftOptions): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const shifts = calculateCollisionMoves(change, {
      neighbours: getNeighbours(state),
      gridSize: getGridSize(state),
      minTop: getCurrentBoardCanvasOrigin(state).y,
      isAccident,
    });
    const moves = shifts.flatMap((shift) => toMove(state, shift));
    const hasStep = causeId !== IGNORE_UNDO_REDO_TRANSACTION_ID;
    const stepIds = moves.map(({ id }) => (hasStep ? causeId : getLastStepOf(state, [change.id, id])));
    for (const { id } of moves) {
      if (isLocal) idsShiftedHereOnly.add(id);
      else idsShiftedHereOnly.delete(id);
    }
    unlessRefused(() => {
      for (const transactionId of new Set(stepIds)) {
        const joined = moves.filter((_move, index) => stepIds[index] === transactionId);
        const sync = !isLocal && joined.some(({ noSync }) => !noSync);
        const moveOperation = ElementMoveOperation.COLLISION;
        dispatch(moveElements({ moves: joined, moveOperation, silent: true, sync, transactionId }));
      }
    });
  };

export function canShift(state: RootState) {
  const isSmall = getCanvasElementBoxes(state).length <= MAX_ELEMENTS;
  return getPushCardsSetting(state) && (isSmall || hasNoLimit(state));
}

export type SizeChange = {
  elementId: string;
  /** In pixels at zoom 1, like `newSize`. None for an element that has just been slipped in. */
  previousSize?: Size | null;
  newSize: Size;
};

/** Nothing for what stands on no canvas in view. */
export function getBoxChange(
  state: RootState,
  { elementId, previousSize, newSize }: SizeChange,
): BoxChange | undefined {
  const element = getElements(state).get(elementId);
  if (!element || !isElementOnCanvas(element) || getParentId(element) !== getCurrentBoardId(state)) return undefined;

  const gridSize = getGridSize(state);
  const { left, top } = getElementBox(element);
  const toArea = ({ width, height }: Size) => ({
    left,
    top,
    right: left + width / gridSize,
    bottom: top + height / gridSize,
  });
  const after = toArea(newSize);
  if (previousSize) return { id: elementId, before: toArea(previousSize), after };

  // A new element grows out of the lower edge of the one above it.
  const before = { ...after, top: top - 2, bottom: top - 1 };
  const taken = [...known.goneBoxes.values()].filter(({ id }) => getParentId(getElements(state).get(id)) === elementId);
  if (taken.length === 0) return { id: elementId, before, after };

  // What lay on the cards that a new column has taken in, or under them, stays with the column.
  const staying = getNeighbours(state).filter((box) => taken.some((card) => areOnEachOther(card, box)));
  return { id: elementId, before, after, stayingIds: new Set(staying.map(({ id }) => id)) };
}

/** Moves the elements under one whose height has changed. */
export const shiftNeighbours =
  ({
    transactionId,
    isLocal,
    getFormerTop,
    ...change
  }: SizeChange & ShiftOptions & Pick<BoxChange, 'getFormerTop'>): AppThunk =>
  (dispatch, getState) => {
    const boxChange = getBoxChange(getState(), change);
    if (boxChange && canShift(getState()))
      dispatch(shiftFor({ ...boxChange, getFormerTop }, { transactionId, isLocal }));
  };
