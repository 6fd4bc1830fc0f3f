import { mapValues } from 'es-toolkit';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { type KeyCombination, matchesKeys } from '#client/utils/keyboard/keyBindings.ts';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { redoAction, undoAction } from '#client/utils/undoRedo/undoRedoActions.ts';
import { getTableSize } from '#common/table/tableCellDataPropertyUtils.ts';
import { getBounds, getCurrentRange, getWholeLinesRange, isWholeLines } from '#common/table/tableCellSelectionUtils.ts';
import { TABLE_MAX_ROW_COUNT } from '#common/table/tableConstants.ts';
import type { TableAxis } from '#common/table/tableTypes.ts';
import { selectCells } from '../tableActions.ts';
import {
  addColsLeft,
  addColsRight,
  addRowsAbove,
  addRowsBelow,
  applyTextStyle,
  clearCells,
  fillDown,
  removeCols,
  removeRows,
} from '../tableOperations.ts';
import { getCellSelections, getTable } from '../tableSelector.ts';
import { ARROW_STEPS, moveSelection, type Step, tabBack, tabToCellOrNewColumn } from './gridNavigation.ts';

const getRange = (state: RootState, id: string) => getCurrentRange(getCellSelections(state, id));
const getSize = (state: RootState, id: string) => getTableSize(getTable(state, id).data);

type Operation = (id: string) => AppThunk;

const whereColumnsAreSelected =
  (forColumns: Operation, otherwise: Operation): Operation =>
  (id) =>
  (dispatch, getState) =>
    dispatch((isWholeLines(getRange(getState(), id), 'col') ? forColumns : otherwise)(id));

const selectAllCells =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const { row, col } = getSize(getState(), id);
    dispatch(selectCells(id, [[0, 0, row - 1, col - 1]]));
  };

/** Selects as many whole rows, or columns, as the selected cells lie in. */
const selectLines =
  (id: string, axis: TableAxis): AppThunk =>
  (dispatch, getState) => {
    const { first, last } = getBounds(getRange(getState(), id))[axis];
    dispatch(selectCells(id, [getWholeLinesRange(axis, first, last, getSize(getState(), id))]));
  };

const withCommand = (...keys: string[]) => keys.flatMap((key) => [`command+${key}`, `ctrl+${key}`]);

type Shortcut = [KeyCombination[], Operation];

const REPLAY_SHORTCUTS: Shortcut[] = [
  [withCommand('z'), undoAction],
  [withCommand('shift+z', 'y'), redoAction],
];

/** What does the same wherever the selection stands. */
const TABLE_SHORTCUTS: Shortcut[] = [...REPLAY_SHORTCUTS, [withCommand('a'), selectAllCells]];

const SHORTCUTS: Shortcut[] = [
  ...TABLE_SHORTCUTS,
  [withCommand('b'), (id) => applyTextStyle(id, 'BOLD')],
  [withCommand('i'), (id) => applyTextStyle(id, 'ITALIC')],
  [withCommand('shift+x'), (id) => applyTextStyle(id, 'STRIKETHROUGH')],
  [withCommand('return'), whereColumnsAreSelected(addColsRight, addRowsBelow)],
  [withCommand('backspace'), whereColumnsAreSelected(removeCols, removeRows)],
  [['shift+space'], (id) => selectLines(id, 'row')],
  [['ctrl+space'], (id) => selectLines(id, 'col')],
  [withCommand('d'), fillDown],
  [['tab'], tabToCellOrNewColumn],
  [['shift+tab'], tabBack],
  [['backspace', 'del', 'shift+backspace'], clearCells],
  [['alt+up'], addRowsAbove],
  [['alt+down'], addRowsBelow],
  [['alt+left'], addColsLeft],
  [['alt+right'], addColsRight],
];

const toEdge = (step: Step): Step => mapValues(step, (by = 0) => by * TABLE_MAX_ROW_COUNT);

const EDGE_STEPS: Partial<Record<string, Step>> = {
  Home: toEdge({ col: -1 }),
  End: toEdge({ col: 1 }),
  PageUp: toEdge({ row: -1 }),
  PageDown: toEdge({ row: 1 }),
};

/** The steps of keys pressed with the command key. */
const CORNER_STEPS: Partial<Record<string, Step>> = {
  Home: toEdge({ row: -1, col: -1 }),
  End: toEdge({ row: 1, col: 1 }),
};

const findOperation = (shortcuts: Shortcut[], event: KeyboardEvent) =>
  shortcuts.find(([keys]) => keys.some((combination) => matchesKeys(event, combination)))?.[1];

export const getReplayAction = (id: string, event: KeyboardEvent) => findOperation(REPLAY_SHORTCUTS, event)?.(id);

export const isTableKey = (event: KeyboardEvent) => !!findOperation(TABLE_SHORTCUTS, event);

/** Where a key leads in the table. */
export function getKeyStep(event: KeyboardEvent): Step | undefined {
  if (event.key === 'Tab') return { col: event.shiftKey ? -1 : 1 };
  return (hasCommandModifier(event) && CORNER_STEPS[event.key]) || (ARROW_STEPS[event.key] ?? EDGE_STEPS[event.key]);
}

/** What a key does while cells are selected and none is open. */
export function getGridKeyAction(id: string, event: KeyboardEvent): AppThunk | undefined {
  const operation = findOperation(SHORTCUTS, event);
  if (operation) return operation(id);
  const step = getKeyStep(event);
  const leaps = event.key in ARROW_STEPS && hasCommandModifier(event);
  return step && moveSelection(id, step, { extend: event.shiftKey, leaps });
}
