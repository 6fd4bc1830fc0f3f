import { range } from 'es-toolkit';
import { getTableSize } from './tableCellDataPropertyUtils.ts';
import type { CellCoords, LineIds, TableAxis, TableContent } from './tableTypes.ts';

/** Lines that were never rearranged are known by their places. */
export function getLineIds({ data, lineIds }: TableContent): LineIds {
  const size = getTableSize(data);
  const read = (axis: TableAxis) => {
    const ids = lineIds?.[axis];
    const isSound = Array.isArray(ids) && ids.length === size[axis] && new Set(ids).size === ids.length;
    return isSound ? ids : range(size[axis]).map(String);
  };
  return { row: read('row'), col: read('col') };
}

export const indexIds = (ids: string[]) => new Map(ids.map((id, index) => [id, index]));

/** Where a cell is after the table was changed; nothing when it is gone. */
export function followCell(before: TableContent, after: TableContent, cell: CellCoords): CellCoords | undefined {
  const [from, to] = [getLineIds(before), getLineIds(after)];
  const [row, col] = [to.row.indexOf(from.row[cell.row]), to.col.indexOf(from.col[cell.col])];
  return row < 0 || col < 0 ? undefined : { row, col };
}
