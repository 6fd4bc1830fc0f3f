import { omitBy } from 'es-toolkit';
import type { ElementUpdate } from '#common/elements/elementActionTypes.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import {
  completeEdit,
  differsInReferencesOnly,
  mergeTables,
  needsWholeTable,
  replayTableEdit,
} from '#common/table/mergeTables.ts';
import { mendTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { getTableWidth } from '#common/table/tableDataUtils.ts';
import { arrangeCells, completeExcerpt, getCellNames, getNewLineIds, takeExcerpt } from '#common/table/tableExcerpt.ts';
import { TABLE_MAX_SIZE } from '#common/table/tableStructureUtils.ts';
import type { TableAxis, TableCell, TableContent, TableEdit, TableExcerpt } from '#common/table/tableTypes.ts';
import { isEqualJson } from '#common/utils/equality.ts';
import { badRequest, refuseDifference } from '../../http/refusals.ts';
import {
  anyFields,
  clearable,
  contentText,
  lenient,
  listOf,
  number,
  optional,
  type Parser,
  record,
  text,
} from '../../parsers.ts';
import type { Replaced } from '../editLog/editLog.ts';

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
  clearable(contentText)(cell.value);
  return cell as TableCell;
}

const parseLineIds = record({ row: linesOf('row', text), col: linesOf('col', text) });
const parseWidths = linesOf('col', number);

const parseTableFields = record({
  data: optional(linesOf('row', linesOf('col', parseCell))),
  colWidthsGU: optional(parseWidths),
  lineIds: optional(parseLineIds),
});

function parseTable(value: unknown): TableContent {
  const { data = [], colWidthsGU = [], lineIds } = parseTableFields(value);
  const table = { data, colWidthsGU, ...(lineIds && { lineIds }) };
  const isWhole = table.data[0]?.length > 0 && table.data.every(({ length }) => length === table.colWidthsGU.length);
  if (!isWhole) throw badRequest('The table is malformed.');
  return table;
}

export const isTable = (value: unknown) => !!lenient(parseTableFields)(value);

const parseExcerptFields = record({
  lineIds: parseLineIds,
  colWidthsGU: parseWidths,
  cells: listOf(record({ row: number, col: number, cell: parseCell })),
});

export function parseTableExcerpt(value: unknown): TableExcerpt {
  const excerpt = parseExcerptFields(value);
  const { row, col } = excerpt.lineIds;
  const hasCells = row.length > 0 && col.length > 0;
  if (!hasCells || col.length !== excerpt.colWidthsGU.length) throw badRequest('The table is malformed.');
  return excerpt;
}

type SentEdit = Partial<TableEdit> & Pick<ElementUpdate, 'changes' | 'expected'>;

/** Nothing for a table that cannot be read. */
function readStoredTable(stored?: ElementContent) {
  const fields = lenient(parseTableFields)(stored?.tableContent ?? {});
  return fields && mendTable(fields);
}

/** What is known of a step that is replayed: the cells that others have written since, and what it had replaced. */
type Since = { written?: ReadonlySet<string>; replaced?: Replaced };

/** Cells by their names. */
type Cells = Record<string, TableCell | undefined>;

const nameCells = (excerpt: TableExcerpt): Cells => {
  const names = getCellNames(excerpt);
  return Object.fromEntries(excerpt.cells.map(({ cell }, index) => [names[index], cell]));
};

/**
 * A window had not heard of everything that its step has replaced. Of a formula that it knows, its references are right:
 * they have followed the lines that were put in since.
 */
function withReplacedCells(tableEdit: TableExcerpt, replaced: Replaced): TableExcerpt {
  const names = getCellNames(tableEdit);
  const cells = tableEdit.cells.map((entry, index) => {
    const former = replaced[names[index]] as TableCell | undefined;
    return former && !differsInReferencesOnly(former, entry.cell) ? { ...entry, cell: former } : entry;
  });
  return { ...tableEdit, cells };
}

/**
 * What the edit writes into cells that others have filled while they were empty for the writer: theirs stays. Until the writer
 * hears of it, the own words seem to stand there, and may be corrected. `listLeftOut` answers with such words.
 */
function findLateCells({ tableBase, tableEdit }: TableEdit, current: TableContent, listLeftOut: () => Cells[]): Cells {
  const known = nameCells(tableBase);
  const names = getCellNames(tableEdit);
  const stored = arrangeCells(current, tableEdit.lineIds);
  const crossed = tableEdit.cells.flatMap(({ row, col, cell }, index) => {
    const name = names[index];
    const [before, standing] = [known[name]?.value, stored[row]?.[col]?.value];
    const isCrossed = cell.value && standing && ![cell.value, before].includes(standing);
    return isCrossed ? { name, cell, before } : [];
  });
  const leftOut = crossed.some(({ before }) => before) ? listLeftOut() : [];
  const late = crossed.filter(({ name, before }) => !before || leftOut.some((cells) => cells[name]?.value === before));
  return Object.fromEntries(late.map(({ name, cell }) => [name, cell]));
}

function withoutCells(excerpt: TableExcerpt, cells: Cells): TableExcerpt {
  const names = getCellNames(excerpt);
  return { ...excerpt, cells: excerpt.cells.filter((_cell, index) => !(names[index] in cells)) };
}

/** The stored table with an edit in it. Of an undo, only what others have not overtaken. */
function layOver(
  tableBase: TableExcerpt,
  { changes, tableEdit, expected }: SentEdit,
  current?: TableContent,
  written?: ReadonlySet<string>,
) {
  if (tableEdit) {
    const edit = { tableBase, tableEdit };
    if (current && expected) return replayTableEdit(edit, current, written);
    if (!current || needsWholeTable(edit, current)) throw refuseDifference('The whole table is needed.');
    const { base, edited } = completeEdit(edit, current);
    return mergeTables(base, edited, current);
  }
  // Builds until December 2026 sent the whole table with every edit, and may have kept some while they were offline.
  const edited = lenient(parseTable)(changes.tableContent);
  return current && edited && mergeTables(completeExcerpt(tableBase, edited), edited, current);
}

/**
 * The stored table with an edit laid over it: others may have changed it since the sender last heard of it.
 * With it comes what they are to be told, whether the sender knows of it all, and which cells it has replaced without having
 * heard of them, and what has come too late for its cell. Nothing for an update that edits no table.
 */
export function mergeTableEdit(
  update: SentEdit,
  stored: ElementContent | undefined,
  since: Since | undefined,
  listLeftOut: () => Cells[],
) {
  if (!update.tableBase) return undefined;
  const current = readStoredTable(stored);
  const { replaced: former, written } = since ?? {};
  const edit = former && update.tableEdit ? withReplacedCells(update.tableEdit, former) : update.tableEdit;
  const isHeld = current && edit && !update.expected;
  const late = isHeld ? findLateCells({ tableBase: update.tableBase, tableEdit: edit }, current, listLeftOut) : {};
  const tableEdit = edit && withoutCells(edit, late);
  const tableContent = layOver(update.tableBase, { ...update, tableEdit }, current, written);
  if (!tableContent || !current) return undefined;
  const content = { tableContent, width: getTableWidth(tableContent) };
  const known = nameCells(update.tableBase);
  const replaced = omitBy(nameCells(takeExcerpt(current, tableContent)), (cell, name) =>
    isEqualJson(cell, known[name]),
  );
  const isAsSent = isEqualJson(tableEdit, update.tableEdit);
  const told = { ...takeExcerpt(tableContent, current), newLineIds: getNewLineIds(tableContent, current) };
  return { content, tableEdit: told, replaced, isAsSent, late };
}
