import { useEffect, useRef } from 'react';
import { getRowCount } from '#common/table/tableCellDataPropertyUtils.ts';
import { toRange } from '#common/table/tableCellSelectionUtils.ts';
import { getRoomLeft, insertLines } from '#common/table/tableStructureUtils.ts';
import type { CellCoords, TableContent } from '#common/table/tableTypes.ts';
import { useAppStore } from '../../../store/storeHooks.ts';
import { updateTableElement } from '../tableActions.ts';
import { getTable } from '../tableSelector.ts';

/** A list can be typed on below the last row, without writing over that. The new row comes with the next letter. */
export function useTypingOnBelow(id: string, { row, col }: CellCoords) {
  const { dispatch, getState } = useAppStore();
  const end = useRef<{ table: TableContent; colBelow: number }>(undefined);

  function forgetEnd() {
    end.current = undefined;
  }
  useEffect(() => forgetEnd, [row, col]);

  function rememberEnd(colBelow: number) {
    end.current = { table: getTable(getState(), id), colBelow };
  }

  /** The place below the table to which the last key would have led. */
  function takeCellBelow(): CellCoords | undefined {
    const table = getTable(getState(), id);
    const wasHere = end.current;
    forgetEnd();
    const isThere = wasHere?.table === table && getRoomLeft(table, 'row') > 0;
    return isThere ? { row: getRowCount(table.data), col: wasHere.colBelow } : undefined;
  }

  function addRowToTypeInto() {
    const cell = takeCellBelow();
    if (!cell) return;
    const tableContent = insertLines(getTable(getState(), id), 'row', cell.row, 1);
    dispatch(updateTableElement({ id, tableContent, cellSelections: [toRange(cell)] }));
  }

  return { rememberEnd, forgetEnd, takeCellBelow, addRowToTypeInto };
}
