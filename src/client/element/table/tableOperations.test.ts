import { expect, it } from 'vitest';
import { buildElement, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { insertLines } from '#common/table/tableStructureUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { handleSingleSelectElement } from '../selection/elementSelectionActions.ts';
import { selectCells, updateCell } from './tableActions.ts';
import { addLines, applyTextStyle, removeSelectedLines } from './tableOperations.ts';
import { getCellSelections, getTable } from './tableSelector.ts';

const id = 'table';

function selectInTable(...range: [number, number, number, number]) {
  const data = [
    [{ value: 'a', textStyle: ['BOLD'] }, { value: 'b' }],
    [{ value: 'c' }, { value: 'd', textStyle: ['BOLD'] }],
  ];
  const content = { tableContent: { data, colWidthsGU: [10, 10] } };
  const { dispatch, getState } = createBoardStore(
    buildElement({ id, elementType: 'TABLE', location: onCanvas('board', 0, 0), content }),
  );
  dispatch(handleSingleSelectElement(id));
  dispatch(selectCells(id, [range]));
  const getData = () => getTable(getState(), id).data;
  return { dispatch, getState, getData, look: () => [getData().length, ...getCellSelections(getState(), id)] };
}

it('undoes and redoes new rows together with the selection', () => {
  const { dispatch, look } = selectInTable(1, 1, 0, 1);
  dispatch(addLines(id, 'row', 'after'));
  expect(look()).toEqual([4, [2, 1, 3, 1]]);
  dispatch(undoAction());
  expect(look()).toEqual([2, [1, 1, 0, 1]]);
  dispatch(redoAction());
  expect(look()).toEqual([4, [2, 1, 3, 1]]);
});

it('adds one row to whole columns, and never removes all rows', () => {
  const { dispatch, look } = selectInTable(-1, 0, 1, 0);
  dispatch(removeSelectedLines(id, 'row'));
  dispatch(addLines(id, 'row', 'before'));
  expect(look()).toEqual([3, [0, 0, 0, 0]]);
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
