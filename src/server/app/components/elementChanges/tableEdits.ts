import type { ElementContent } from '#common/elements/elementModel.ts';
import { mergeTables } from '#common/table/mergeTables.ts';
import { unpackBase } from '#common/table/tableBase.ts';
import { getTableChanges } from '#common/table/tableDataUtils.ts';
import { TABLE_MAX_SIZE } from '#common/table/tableStructureUtils.ts';
import type { TableAxis, TableBase, TableCell, TableContent } from '#common/table/tableTypes.ts';
import { badRequest } from '../../http/refusals.ts';
import { anyFields, clearable, lenient, listOf, number, optional, type Parser, record, text } from '../../parsers.ts';

/** Crossed insertions can take a table beyond the size that one person can give it. */
const MERGED_SIZE_FACTOR = 2;

const linesOf =
  <Line>(axis: TableAxis, parse: Parser<Line>): Parser<Line[]> =>
  (value) => {
    const lines = listOf(parse)(value);
    if (lines.length > TABLE_MAX_SIZE[axis] * MERGED_SIZE_FACTOR) throw badRequest('The table is too large.');
    return lines;
  };

function parseCell(value: unknown) {
  const cell = anyFields(value);
  clearable(text)(cell.value);
  return cell as TableCell;
}

const parseLineIds = record({ row: linesOf('row', text), col: linesOf('col', text) });
const parseWidths = linesOf('col', number);

const parseTableFields = record({
  data: linesOf('row', linesOf('col', parseCell)),
  colWidthsGU: parseWidths,
  lineIds: optional(parseLineIds),
});

function parseTable(value: unknown): TableContent {
  const table = parseTableFields(value);
  const isWhole = table.data[0]?.length > 0 && table.data.every(({ length }) => length === table.colWidthsGU.length);
  if (!isWhole) throw badRequest('The table is malformed.');
  return table;
}

export const parseTableBase: Parser<TableBase | undefined> = optional(
  record({
    lineIds: parseLineIds,
    colWidthsGU: parseWidths,
    cells: listOf(record({ row: number, col: number, cell: parseCell })),
  }),
);

/** Lays an edit over the stored table, which others may have changed since the sender last heard of it. */
export function withMergedTable(changes: ElementContent, base: TableBase, stored?: ElementContent): ElementContent {
  const [edited, current] = [changes, stored].map((content) => lenient(parseTable)(content?.tableContent));
  if (!edited || !current) return changes;
  return { ...changes, ...getTableChanges(mergeTables(unpackBase(base, edited), edited, current)) };
}
