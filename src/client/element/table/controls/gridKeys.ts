import { mapValues } from 'es-toolkit';
import { getShowTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { getTableSize } from '#common/table/tableCellDataPropertyUtils.ts';
import { getCurrentRange, getStartCell, isWholeLines } from '#common/table/tableCellSelectionUtils.ts';
import { TABLE_EDITOR_KEYS, TABLE_MAX_ROW_COUNT } from '#common/table/tableConstants.ts';
import type { AppThunk, RootState } from '../../../store/storeTypes.ts';
import { type KeyCombination, matchesKeys } from '../../../utils/keyboard/keyBindings.ts';
import { hasCommandModifier } from '../../../utils/keyboard/keyboardUtility.ts';
import { redoAction, undoAction } from '../../../utils/undoRedo/undoRedoActions.ts';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';
import { editTablePart, selectCells } from '../tableActions.ts';
import { addLines, applyTextStyle, clearCells, removeSelectedLines } from '../tableOperations.ts';
import { getCellSelections, getTable } from '../tableSelector.ts';
import { ARROW_STEPS, moveSelection, type Step, tabToCell } from './gridNavigation.ts';

const getRange = (state: RootState, id: string) => getCurrentRange(getCellSelections(state, id));
const getSize = (state: RootState, id: string) => getTableSize(getTable(state, id).data);

/** Columns where whole columns are selected, else rows. */
const onSelectedAxis =
  (id: string, operation: (axis: 'row' | 'col') => AppThunk): AppThunk =>
  (dispatch, getState) =>
    dispatch(operation(isWholeLines(getRange(getState(), id), 'col') ? 'col' : 'row'));

const tabForward =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const cell = getStartCell(getRange(getState(), id));
    if (cell.col < getSize(getState(), id).col - 1) return dispatch(tabToCell(id, 1));
    dispatch(moveSelection(id, {}));
    dispatch(addLines(id, 'col', 'after'));
  };

const tabBack =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const { row, col } = getStartCell(getRange(getState(), id));
    const goesToTitle = row + col === 0 && getShowTitle(getElementByIdSelector(getState(), { elementId: id }));
    dispatch(goesToTitle ? editTablePart(id, TABLE_EDITOR_KEYS.TITLE) : tabToCell(id, -1));
  };

const selectAllCells =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const { row, col } = getSize(getState(), id);
    dispatch(selectCells(id, [[0, 0, row - 1, col - 1]]));
  };

const withCommand = (...keys: string[]) => keys.flatMap((key) => [`command+${key}`, `ctrl+${key}`]);

const SHORTCUTS: [KeyCombination[], (id: string) => AppThunk][] = [
  [withCommand('b'), (id) => applyTextStyle(id, 'BOLD')],
  [withCommand('i'), (id) => applyTextStyle(id, 'ITALIC')],
  [withCommand('shift+x'), (id) => applyTextStyle(id, 'STRIKETHROUGH')],
  [withCommand('return'), (id) => onSelectedAxis(id, (axis) => addLines(id, axis, 'after'))],
  [withCommand('backspace'), (id) => onSelectedAxis(id, (axis) => removeSelectedLines(id, axis))],
  [withCommand('a'), selectAllCells],
  [withCommand('z'), undoAction],
  [withCommand('shift+z', 'y'), redoAction],
  [['tab'], tabForward],
  [['shift+tab'], tabBack],
  [['backspace', 'del', 'shift+backspace'], clearCells],
  [['alt+up'], (id) => addLines(id, 'row', 'before')],
  [['alt+down'], (id) => addLines(id, 'row', 'after')],
  [['alt+left'], (id) => addLines(id, 'col', 'before')],
  [['alt+right'], (id) => addLines(id, 'col', 'after')],
];

const toEdge = (step: Step): Step => mapValues(step, (by = 0) => by * TABLE_MAX_ROW_COUNT);

const EDGE_STEPS: Partial<Record<string, Step>> = {
  Home: toEdge({ col: -1 }),
  End: toEdge({ col: 1 }),
  PageUp: toEdge({ row: -1 }),
  PageDown: toEdge({ row: 1 }),
};

/** What a key does while cells are selected and none is open. */
export function getGridKeyAction(id: string, event: KeyboardEvent): AppThunk | undefined {
  const shortcut = SHORTCUTS.find(([keys]) => keys.some((combination) => matchesKeys(event, combination)));
  if (shortcut) return shortcut[1](id);

  const step = ARROW_STEPS[event.key] ?? EDGE_STEPS[event.key];
  return step && moveSelection(id, hasCommandModifier(event) ? toEdge(step) : step, { extend: event.shiftKey });
}
