import { expect, it } from 'vitest';
import { buildElement, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { toRange } from '#common/table/tableCellSelectionUtils.ts';
import { insertLines, removeLines } from '#common/table/tableStructureUtils.ts';
import type { CellCoords, TableData } from '#common/table/tableTypes.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { handleSingleSelectElement } from '../selection/elementSelectionActions.ts';
import { getGridKeyAction } from './controls/gridKeys.ts';
import { getColBelow, getReturnAfterTab, tabToCell, tabToCellOrNewColumn } from './controls/gridNavigation.ts';
import { selectCells, setCellSelections, toggleCheckbox, updateCell, updateTableElement } from './tableActions.ts';
import { pasteCells } from './tableClipboard.ts';
import { addRowsAbove, addRowsBelow, applyTextStyle, removeRows } from './tableOperations.ts';
import { getCellSelections, getTable, hasCellToTypeInto } from './tableSelector.ts';

const id = 'table';
const NO_MODIFIERS = { ctrlKey: false, metaKey: false, altKey: false, shiftKey: false };

function openTable(data: TableData) {
  const content = { tableContent: { data, colWidthsGU: data[0].map(() => 10) } };
  const store = createBoardStore(
    buildElement({ id, elementType: 'TABLE', location: onCanvas('board', 0, 0), content }),
  );
  store.dispatch(handleSingleSelectElement(id));
  return store;
}

function selectInTable(...range: [number, number, number, number]) {
  const { dispatch, getState } = openTable([
    [{ value: 'a', textStyle: ['BOLD'] }, { value: 'b' }],
    [{ value: 'c' }, { value: 'd', textStyle: ['BOLD'] }],
  ]);
  dispatch(selectCells(id, [range]));
  const getData = () => getTable(getState(), id).data;
  return { dispatch, getState, getData, look: () => [getData().length, ...getCellSelections(getState(), id)] };
}

it('undoes and redoes new rows together with the selection', () => {
  const { dispatch, look } = selectInTable(1, 1, 0, 1);
  dispatch(addRowsBelow(id));
  expect(look()).toEqual([4, [2, 1, 3, 1]]);
  dispatch(undoAction());
  expect(look()).toEqual([2, [1, 1, 0, 1]]);
  dispatch(redoAction());
  expect(look()).toEqual([4, [2, 1, 3, 1]]);
});

it('adds one row to whole columns, and never removes all rows', () => {
  const { dispatch, look } = selectInTable(-1, 0, 1, 0);
  dispatch(removeRows(id));
  dispatch(addRowsAbove(id));
  expect(look()).toEqual([3, [0, 0, 0, 0]]);
});

it.each([null, 'oak', { length: 2 }, [null], [[null]], [[{ value: { a: 1 }, textStyle: 'BOLD' }]]])(
  'writes into the first cell of a table whose cells were stored as %j',
  (data) => {
    const { dispatch, getState } = openTable([[{ value: 'a' }]]);
    dispatch(updateElement({ id, changes: { tableContent: { data } } }));
    dispatch(updateCell(id, { row: 0, col: 0 }, (cell) => ({ ...cell, value: 'Oak' })));
    expect(getTable(getState(), id).data).toEqual([[{ value: 'Oak' }]]);
  },
);

it('has a cell for typing only where one was clicked that is still there, also after an undo', () => {
  const { dispatch, getState } = openTable([[{ value: 'a' }], [{ value: null }]]);
  const hasCell = () => hasCellToTypeInto(getState());
  const removeRow = () => updateTableElement({ id, tableContent: removeLines(getTable(getState(), id), 'row', [1]) });

  dispatch(removeRow());
  dispatch(undoAction());
  expect(hasCell()).toBe(false);

  dispatch(setCellSelections(id, [toRange({ row: 1, col: 0 })]));
  expect(hasCell()).toBe(true);
  dispatch(removeRow());
  expect(hasCell()).toBe(false);
  dispatch(undoAction());
  expect(hasCell()).toBe(true);
});

it.each<[string, Partial<KeyboardEvent>, CellCoords, number[]]>([
  [
    'Ctrl and an arrow go to the end of the filled cells',
    { key: 'ArrowDown', ctrlKey: true },
    { row: 0, col: 0 },
    [2, 0, 2, 0],
  ],
  ['from there on to the next filled cell', { key: 'ArrowDown', ctrlKey: true }, { row: 2, col: 0 }, [4, 0, 4, 0]],
  ['and where none follows to the edge', { key: 'ArrowRight', ctrlKey: true }, { row: 2, col: 0 }, [2, 2, 2, 2]],
  [
    'Shift takes the cells on the way',
    { key: 'ArrowDown', ctrlKey: true, shiftKey: true },
    { row: 0, col: 0 },
    [0, 0, 2, 0],
  ],
  ['Ctrl and End go to the last cell', { key: 'End', ctrlKey: true }, { row: 0, col: 0 }, [4, 2, 4, 2]],
  ['Shift and the space bar select the row', { key: ' ', shiftKey: true }, { row: 1, col: 1 }, [1, -1, 1, 2]],
])('%s', (_case, key, start, selected) => {
  const data = ['a', 'b', 'c', null, 'd'].map((value) => [{ value }, { value: null }, { value: null }]);
  const { dispatch, getState } = openTable(data);
  dispatch(selectCells(id, [toRange(start)]));
  const action = getGridKeyAction(id, { ...NO_MODIFIERS, ...key } as KeyboardEvent);
  if (action) dispatch(action);
  expect(getCellSelections(getState(), id)).toEqual([selected]);
});

it.each([
  ['led into the next row', 2, [1, 1, 1, 1]],
  ['led on from there', 3, undefined],
  ['not left the row', 1, undefined],
])('leads Return below the cell with which a row was begun when Tab has %s', (_case, tabCount, selected) => {
  const { dispatch, getState } = openTable([1, 2].map(() => [{ value: null }, { value: null }, { value: null }]));
  dispatch(selectCells(id, [[0, 1, 0, 1]]));
  for (let count = 0; count < tabCount; count++) dispatch(tabToCell(id, 1));
  const [[row, col]] = getCellSelections(getState(), id);
  const action = getReturnAfterTab(getState(), id, { row, col });
  if (action) dispatch(action);
  expect(action && getCellSelections(getState(), id)).toEqual(selected && [selected]);
});

it('counts a column that Tab has added to the row that is being filled', () => {
  const { dispatch, getState, look } = selectInTable(0, 0, 0, 0);
  dispatch(tabToCellOrNewColumn(id));
  dispatch(tabToCellOrNewColumn(id));
  expect(look()).toEqual([2, [0, 2, 0, 2]]);
  expect(getColBelow(getState(), { row: 0, col: 2 })).toBe(0);
});

it('leads Return below the first cell of a row also when the last one was pasted', () => {
  const { dispatch, getState } = selectInTable(0, 0, 0, 0);
  dispatch(tabToCell(id, 1));
  dispatch(pasteCells(id, 'Oak', { onTooLarge: () => {} }));
  expect(getColBelow(getState(), { row: 0, col: 1 })).toBe(0);
});

it('leads Return straight down from a cell that Tab has once led to and that is selected again', () => {
  const { dispatch, getState } = selectInTable(0, 0, 0, 0);
  dispatch(tabToCell(id, 1));
  for (const row of [1, 0]) dispatch(selectCells(id, [[row, 1, row, 1]]));
  expect(getColBelow(getState(), { row: 0, col: 1 })).toBe(1);
});

it('lets the first cell decide whether a style is taken from all', () => {
  const { dispatch, getData } = selectInTable(1, 1, 0, 0);
  dispatch(applyTextStyle(id, 'BOLD'));
  expect(getData().flatMap((cells) => cells.flatMap(({ textStyle = [] }) => textStyle))).toEqual([]);
});

it('undoes and redoes an edit around what somebody else has done since', () => {
  const { dispatch, getState, getData } = selectInTable(0, 0, 0, 0);
  const getValues = () => getData().map(([{ value }]) => value);
  dispatch(updateCell(id, { row: 1, col: 0 }, () => ({ value: 'mine' })));
  const tableContent = insertLines(getTable(getState(), id), 'row', 0, 1);
  dispatch({ ...updateElement({ id, changes: { tableContent } }), remote: true });

  dispatch(undoAction());
  expect(getValues()).toEqual([null, 'a', 'c']);
  dispatch(redoAction());
  expect(getValues()).toEqual([null, 'a', 'mine']);
});

it('leaves a row that somebody else has removed alone when an edit in it is undone', () => {
  const { dispatch, getState, getData } = selectInTable(0, 0, 0, 0);
  dispatch(updateCell(id, { row: 1, col: 0 }, () => ({ value: 'mine' })));
  const tableContent = removeLines(getTable(getState(), id), 'row', [1]);
  dispatch({ ...updateElement({ id, changes: { tableContent } }), remote: true });

  dispatch(undoAction());
  expect(getData().map(([{ value }]) => value)).toEqual(['a']);
});

it('selects the checkbox that is ticked among selected cells', () => {
  const { dispatch, look } = selectInTable(0, 0, 0, 0);
  dispatch(toggleCheckbox(id, { row: 1, col: 1 }));
  expect(look()).toEqual([2, [1, 1, 1, 1]]);
});
