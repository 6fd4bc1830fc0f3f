import { clamp } from 'es-toolkit';
import { getTableSize } from '#common/table/tableCellDataPropertyUtils.ts';
import { getCurrentRange, getEndCell, getStartCell, toRange } from '#common/table/tableCellSelectionUtils.ts';
import type { CellCoords } from '#common/table/tableTypes.ts';
import type { AppThunk } from '../../../store/storeTypes.ts';
import { selectCells } from '../tableActions.ts';
import { getCellSelections, getTable } from '../tableSelector.ts';

/** So many rows and columns on. A step ends at the table's edge, however long it is. */
export type Step = Partial<CellCoords>;

export const ARROW_STEPS: Partial<Record<string, Step>> = {
  ArrowUp: { row: -1 },
  ArrowDown: { row: 1 },
  ArrowLeft: { col: -1 },
  ArrowRight: { col: 1 },
};

const takeStep = (from: CellCoords, { row = 0, col = 0 }: Step, size: CellCoords) => ({
  row: clamp(from.row + row, 0, size.row - 1),
  col: clamp(from.col + col, 0, size.col - 1),
});

export const moveSelection =
  (id: string, step: Step, { extend = false } = {}): AppThunk =>
  (dispatch, getState) => {
    const size = getTableSize(getTable(getState(), id).data);
    const range = getCurrentRange(getCellSelections(getState(), id));
    const end = takeStep(extend ? getEndCell(range) : getStartCell(range), step, size);
    dispatch(selectCells(id, [extend ? [range[0], range[1], end.row, end.col] : toRange(end)]));
  };

/** Along the row, and on into the next or the previous one. */
export const tabToCell =
  (id: string, direction: 1 | -1): AppThunk =>
  (dispatch, getState) => {
    const size = getTableSize(getTable(getState(), id).data);
    const { row, col } = getStartCell(getCurrentRange(getCellSelections(getState(), id)));
    const place = clamp(row * size.col + col + direction, 0, size.row * size.col - 1);
    dispatch(selectCells(id, [toRange({ row: Math.floor(place / size.col), col: place % size.col })]));
  };
