import { clamp } from 'es-toolkit';
import { useEffect, useState } from 'react';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { getTableSize } from '#common/table/tableCellDataPropertyUtils.ts';
import { toRange } from '#common/table/tableCellSelectionUtils.ts';
import { getRoomLeft, insertLines } from '#common/table/tableStructureUtils.ts';
import type { CellCoords, TableContent } from '#common/table/tableTypes.ts';
import { selectCells, setCellSelections, updateTableElement } from '../tableActions.ts';
import { getKeyStep, isTableKey } from './gridKeys.ts';

/**
 * Below the last row, a list goes on in one that is only outlined: it comes with the first letter. `newCell` is where
 * typing goes there, and nothing while a cell of the table is selected.
 */
export function useNewRow(id: string, table: TableContent, { row, col }: CellCoords, isActive: boolean) {
  const dispatch = useAppDispatch();
  const [newCol, setNewCol] = useState<number>();
  const size = getTableSize(table.data);
  const isThere = newCol !== undefined && getRoomLeft(table, 'row') > 0;
  const newCell = isThere ? { row: size.row, col: Math.min(newCol, size.col - 1) } : undefined;

  useEffect(() => () => setNewCol(undefined), [row, col, isActive]);

  // Whoever ends the editing there has left the cells: what is typed next must not write over the last row.
  useEffect(() => {
    if (isThere && !isActive) dispatch(setCellSelections(id, undefined));
  }, [dispatch, id, isThere, isActive]);

  // The tools work on the cells of the table, so a press shows again which of them is selected.
  useEffect(() => {
    if (!isThere) return;
    const listening = new AbortController();
    const leave = () => setNewCol(undefined);
    window.addEventListener('pointerdown', leave, { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [isThere]);

  function addRowToTypeInto() {
    if (!newCell) return;
    const tableContent = insertLines(table, 'row', newCell.row, 1);
    dispatch(updateTableElement({ id, tableContent, cellSelections: [toRange(newCell)] }));
  }

  /** Leads along the row, or back into the table. Answers whether the key was for the row. */
  function takeKey(event: KeyboardEvent) {
    if (!newCell) return false;
    const { row: down = 0, col: along = 0 } = getKeyStep(event) ?? {};
    const isLeaving = down < 0 || isTableKey(event);
    setNewCol(isLeaving ? undefined : clamp(newCell.col + along, 0, size.col - 1));
    if (isLeaving) dispatch(selectCells(id, [toRange({ row: size.row - 1, col: newCell.col })]));
    // The arrow up ends in the last row. The other keys that leave go on from there.
    return !isLeaving || down === -1;
  }

  return { newCell, goToNewRow: setNewCol, addRowToTypeInto, takeKey };
}
