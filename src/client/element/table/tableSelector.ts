import { getTableSize, readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { getTableDisplay } from '#common/table/tableCellFormattingUtils.ts';
import { fitRange, getCurrentRange, getSelectedCells, getStartCell } from '#common/table/tableCellSelectionUtils.ts';
import type { CellSelectionRange, InputSettings } from '#common/table/tableTypes.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserCurrency, getCurrentUserLocale } from '../../user/userLocaleSelector.ts';
import { getCurrentCellSelections, getSingleSelectedElementId } from '../selection/selectedElementsSelector.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';

export const FIRST_CELL: CellSelectionRange[] = [[0, 0, 0, 0]];

export const getTable = (state: RootState, elementId: string) =>
  readTable(getElementByIdSelector(state, { elementId }));

export const getInputSettings = (state: RootState): InputSettings => ({
  locale: getCurrentUserLocale(state),
  currency: getCurrentUserCurrency(state),
});

export const getShownCells = (state: RootState, elementId: string) =>
  getTableDisplay(getTable(state, elementId).data, getCurrentUserLocale(state));

/** The selection is never empty, and lies inside the table. It starts as the first cell. Compare results deeply. */
export function getCellSelections(state: RootState, elementId: string): CellSelectionRange[] {
  const stored = getSingleSelectedElementId(state) === elementId ? getCurrentCellSelections(state) : undefined;
  const size = getTableSize(getTable(state, elementId).data);
  return (stored?.length ? stored : FIRST_CELL).map((range) => fitRange(range, size));
}

/** Whether what is typed on the selected table has a cell to go into: one was clicked, and the table still has it. */
export function hasCellToTypeInto(state: RootState) {
  const stored = getCurrentCellSelections(state);
  if (!stored?.length) return false;
  const size = getTableSize(getTable(state, getSingleSelectedElementId(state) ?? '').data);
  const { row, col } = getStartCell(getCurrentRange(stored));
  return row < size.row && col < size.col;
}

export function getSelectedShownCells(state: RootState, elementId: string) {
  const shown = getShownCells(state, elementId);
  return getSelectedCells(getCellSelections(state, elementId)).map(({ row, col }) => shown[row][col]);
}
