import { getTableSize } from './tableCellDataPropertyUtils.ts';
import { toRange } from './tableCellSelectionUtils.ts';
import { getCellDocument, withEditedDocument } from './tableCellTextUtils.ts';
import { updateCells } from './tableDataUtils.ts';
import { growTable } from './tableStructureUtils.ts';
import type { CellCoords, InputSettings, TableContent } from './tableTypes.ts';

function getNextCell({ row, col }: CellCoords, key: string, size: CellCoords, firstCol: number): CellCoords {
  if (key === '\n') return { row: row + 1, col: firstCol };
  const staysInRow = col + 1 < size.col || row + 1 === size.row;
  return staysInRow ? { row, col: col + 1 } : { row: row + 1, col: 0 };
}

/** Enters texts from a cell on. A tab leads to the next cell and a line feed to the next row, like the keys. */
export function typeIntoTable(
  content: TableContent,
  typed: string,
  settings: InputSettings,
  start: CellCoords = { row: 0, col: 0 },
) {
  let table = content;
  let coords = start;

  for (const [, text, key] of typed.matchAll(/([^\t\n]*)([\t\n]?)/g)) {
    if (text) {
      table = updateCells(table, [toRange(coords)], (cell) =>
        withEditedDocument(cell, getCellDocument(cell, text), settings),
      );
    }
    // Return opens a cell in which nothing was typed yet.
    if (!key || (key === '\n' && !text)) continue;
    coords = getNextCell(coords, key, getTableSize(table.data), start.col);
    table = growTable(table, { row: coords.row + 1, col: coords.col + 1 });
  }
  return { table, coords };
}
