import { clamp, isEqual } from 'es-toolkit';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { getShowTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { getTableSize } from '#common/table/tableCellDataPropertyUtils.ts';
import { getCurrentRange, getEndCell, getStartCell, toRange } from '#common/table/tableCellSelectionUtils.ts';
import { TABLE_EDITOR_KEYS } from '#common/table/tableConstants.ts';
import type { CellCoords, CellSelectionRange, TableData } from '#common/table/tableTypes.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { getCurrentCellSelections } from '../../selection/selectedElementsSelector.ts';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';
import { editTablePart, selectCells } from '../tableActions.ts';
import { addColsRight } from '../tableOperations.ts';
import { getCellSelections, getTable } from '../tableSelector.ts';

/** How many rows and columns a move goes on. It ends at the table's edge, however long it is. */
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

/** Leads within filled cells to the last of them; from there, or from an empty one, to the next that is filled. */
function leap(data: TableData, from: CellCoords, step: Step) {
  const size = getTableSize(data);
  const isFilled = ({ row, col }: CellCoords) => data[row][col].value !== null;
  let at = takeStep(from, step, size);
  const staysInside = isFilled(from) && isFilled(at);
  for (let next = takeStep(at, step, size); !isEqual(next, at); next = takeStep(at, step, size)) {
    if (staysInside ? !isFilled(next) : isFilled(at)) break;
    at = next;
  }
  return at;
}

export const moveSelection =
  (id: string, step: Step, { extend = false, leaps = false } = {}): AppThunk =>
  (dispatch, getState) => {
    const { data } = getTable(getState(), id);
    const range = getCurrentRange(getCellSelections(getState(), id));
    const start = extend ? getEndCell(range) : getStartCell(range);
    const end = leaps ? leap(data, start, step) : takeStep(start, step, getTableSize(data));
    dispatch(selectCells(id, [extend ? [range[0], range[1], end.row, end.col] : toRange(end)]));
  };

type FilledRow = {
  firstCol: number;
  /** What Tab has selected. */
  reached?: CellSelectionRange[];
  /** The column in which the row above was begun, when Tab has just led here from its end. */
  firstColAbove?: number;
};

/** The row that is being filled by Tab. Whoever has selected anything since has left it, even if back at the same cell. */
let filledRow: FilledRow | undefined;

const getFilledRow = (state: RootState) =>
  filledRow?.reached && filledRow.reached === getCurrentCellSelections(state) ? filledRow : undefined;

/** Return leads below the cell with which the row was begun. */
export const getColBelow = (state: RootState, cell: CellCoords) => getFilledRow(state)?.firstCol ?? cell.col;

/** Where Return leads when Tab has just led past the row's end. Nothing where that is the cell already. */
export function getReturnAfterTab(state: RootState, id: string, cell: CellCoords): AppThunk | undefined {
  const { firstColAbove: col = cell.col } = getFilledRow(state) ?? {};
  return col === cell.col ? undefined : selectCells(id, [toRange({ row: cell.row, col })]);
}

/** Selects the cell that Tab has led to, in a row that was begun in this column. */
const tabTo =
  (id: string, from: CellCoords, reached: CellCoords, begun: number): AppThunk =>
  (dispatch, getState) => {
    dispatch(selectCells(id, [toRange(reached)]));
    const columns =
      reached.row === from.row
        ? { firstCol: Math.min(begun, reached.col) }
        : { firstCol: 0, firstColAbove: reached.row > from.row ? begun : undefined };
    filledRow = { ...columns, reached: getCurrentCellSelections(getState()) };
  };

const getCurrentCell = (state: RootState, id: string) => getStartCell(getCurrentRange(getCellSelections(state, id)));

/** Leads along the row, and on into the next or the previous one. */
export const tabToCell =
  (id: string, direction: 1 | -1): AppThunk =>
  (dispatch, getState) => {
    const size = getTableSize(getTable(getState(), id).data);
    const from = getCurrentCell(getState(), id);
    const place = clamp(from.row * size.col + from.col + direction, 0, size.row * size.col - 1);
    const reached = { row: Math.floor(place / size.col), col: place % size.col };
    dispatch(tabTo(id, from, reached, getColBelow(getState(), from)));
  };

/** Leads from the first cell to the title, which comes out for it. */
export const tabBack =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const { row, col } = getCurrentCell(getState(), id);
    if (row + col > 0) return dispatch(tabToCell(id, -1));
    const hasTitle = getShowTitle(getElementByIdSelector(getState(), { elementId: id }));
    if (!hasTitle) dispatch(updateElement({ id, changes: { showTitle: true } }));
    dispatch(editTablePart(id, TABLE_EDITOR_KEYS.TITLE));
  };

/** Leads along the row, which gets longer when it ends here. */
export const tabToCellOrNewColumn =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const from = getCurrentCell(getState(), id);
    const isInLastCol = from.col === getTableSize(getTable(getState(), id).data).col - 1;
    if (!isInLastCol) return dispatch(tabToCell(id, 1));
    const begun = getColBelow(getState(), from);
    dispatch(moveSelection(id, {}));
    dispatch(addColsRight(id));
    dispatch(tabTo(id, from, getCurrentCell(getState(), id), begun));
  };

/** Leads out of an open cell: through the rows, and past the last cell into a new column. */
export const tabOutOfCell =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const isInLastRow = getCurrentCell(getState(), id).row === getTableSize(getTable(getState(), id).data).row - 1;
    dispatch(isInLastRow ? tabToCellOrNewColumn(id) : tabToCell(id, 1));
  };
