import { difference, intersection, isEqual, isSubset, omit, pick, union } from 'es-toolkit';
import { isEqualJson } from '../utils/equality.ts';
import { followReferences, getCellReferences, getRearrangement } from './formula/formulaReferences.ts';
import { tokenize } from './formula/tokenize.ts';
import { getTableSize, isFormula } from './tableCellDataPropertyUtils.ts';
import { getSpanIndexes } from './tableCellSelectionUtils.ts';
import { AXES, arrangeCells, completeExcerpt, getCellNames, getStrayCells, nameCell } from './tableExcerpt.ts';
import { getLineIds, indexIds } from './tableLineIds.ts';
import { snapWidths } from './tableStructureUtils.ts';
import type { CellCoords, LineIds, TableAxis, TableCell, TableContent, TableEdit } from './tableTypes.ts';

type CellField = keyof TableCell;

/** The table's cells in another order of lines, with their references following. A sum counts what is new above it. */
function readInOrder(table: TableContent, order: LineIds, isNew = true) {
  const own = getLineIds(table);
  const rearrangements = AXES.filter((axis) => !isEqual(own[axis], order[axis])).map((axis) => ({
    ...getRearrangement(axis, own[axis], order[axis]),
    ...(!isNew && { getAddedBefore: () => undefined }),
  }));
  const data = arrangeCells(table, order);
  if (rearrangements.length === 0) return data;
  return data.map((cells, row) =>
    cells.map((cell, col) =>
      rearrangements.reduce((followed, each) => followReferences(followed, each, { row, col }[each.axis]), cell),
    ),
  );
}

function getEditedFields(before: TableCell, after: TableCell): CellField[] {
  const fields = union(Object.keys(before), Object.keys(after)) as CellField[];
  const edited = fields.filter((field) => !isEqualJson(before[field], after[field]));
  // An edited value takes its type along, because it means something else under another type.
  return edited.includes('value') ? [...edited, 'type'] : edited;
}

const withoutReferences = (formula: string) =>
  tokenize(formula).map(({ kind, text }) => (kind === 'reference' || kind === 'lostReference' ? '' : text));

export const differsInReferencesOnly = ({ value: before }: TableCell, { value: after }: TableCell) =>
  isFormula(before) &&
  isFormula(after) &&
  before !== after &&
  isEqual(withoutReferences(before), withoutReferences(after));

/** What one side has made of the base. Formulas that a rearrangement has rewritten are kept apart from the edits. */
function readSide(base: TableContent, table: TableContent) {
  const ids = getLineIds(table);
  const isRearranged = !isEqual(ids, getLineIds(base));
  const baseCells = readInOrder(base, ids);
  const edited = new Map<string, CellField[]>();
  const rewritten = new Map<string, CellField[]>();
  const writtenLines = { row: new Set<string>(), col: new Set<string>() };

  for (const [row, rowId] of ids.row.entries()) {
    for (const [col, colId] of ids.col.entries()) {
      const [before, cell] = [baseCells[row][col], table.data[row][col]];
      const isRewritten = isRearranged && differsInReferencesOnly(before, cell);
      const fields = getEditedFields(before, isRewritten ? { ...cell, value: before.value } : cell);
      if (isRewritten) rewritten.set(`${rowId}:${colId}`, ['value']);
      if (fields.length > 0) edited.set(`${rowId}:${colId}`, fields);
      if (!fields.includes('value') || cell.value === null) continue;
      writtenLines.row.add(rowId);
      writtenLines.col.add(colId);
    }
  }
  return { ids, edited, rewritten, writtenLines };
}

type Side = ReturnType<typeof readSide>;

/** Adds the lines that only `other` has, each behind the one that it follows there. */
function weave(lead: string[], other: string[]) {
  const woven = [...lead];
  let next = 0;
  for (const id of other) {
    const index = woven.indexOf(id);
    if (index < 0) woven.splice(next++, 0, id);
    else next = index + 1;
  }
  return woven;
}

/** A line that one side removed stays if the other wrote into it. */
function mergeOrder(axis: TableAxis, base: string[], winner: Side, loser: Side) {
  const getRemoved = (by: Side, other: Side) =>
    difference(base, by.ids[axis]).filter((id) => !other.writtenLines[axis].has(id));
  const [won, lost] = [winner.ids[axis], loser.ids[axis]];
  const hasWinnerMoved = !isEqual(intersection(won, base), intersection(base, won));

  const all = hasWinnerMoved ? weave(won, lost) : weave(lost, won);
  const kept = difference(all, [...getRemoved(winner, loser), ...getRemoved(loser, winner)]);
  return kept.length > 0 ? kept : won;
}

function mergeWidths(colIds: string[], ...tables: TableContent[]) {
  const [base, winner, loser] = tables.map((table) => {
    const indexes = indexIds(getLineIds(table).col);
    return colIds.map((id): number | undefined => table.colWidthsGU[indexes.get(id) ?? -1]);
  });
  const widths = winner.map((width, col) => (width === base[col] ? (loser[col] ?? width) : (width ?? loser[col])) ?? 0);
  // A new table's widths have a rounding error. Without it, an undo that changes nothing would count as an edit.
  return isEqual(widths, winner) ? widths : snapWidths(widths);
}

const withFields = (cell: TableCell, fields: CellField[] | undefined, from: TableCell) =>
  fields ? ({ ...omit(cell, fields), ...pick(from, fields) } as TableCell) : cell;

export const isSameTable = (a: TableContent, b: TableContent) =>
  isEqualJson([a.data, a.colWidthsGU, getLineIds(a)], [b.data, b.colWidthsGU, getLineIds(b)]);

/**
 * One table with the edits of two that were both made from `base`. `winner` holds where both edited the same thing, and
 * keeps the lines that it needs, whoever has removed them.
 */
export function mergeTables(
  base: TableContent,
  winner: TableContent,
  loser: TableContent,
  needed?: LineIds,
): TableContent {
  if (isSameTable(base, loser)) return winner;
  if (isSameTable(base, winner)) return loser;

  const baseIds = getLineIds(base);
  const [won, lost] = [readSide(base, winner), readSide(base, loser)];
  for (const axis of AXES) for (const id of needed?.[axis] ?? []) won.writtenLines[axis].add(id);
  const lineIds = { row: mergeOrder('row', baseIds.row, won, lost), col: mergeOrder('col', baseIds.col, won, lost) };
  const [baseCells, wonCells, lostCells] = [base, winner, loser].map((table) => readInOrder(table, lineIds));

  // The weakest layer comes first: later ones are laid over it.
  const layers = [
    { fields: lost.rewritten, cells: lostCells },
    { fields: won.rewritten, cells: wonCells },
    { fields: lost.edited, cells: lostCells },
    { fields: won.edited, cells: wonCells },
  ];
  const data = lineIds.row.map((rowId, row) =>
    lineIds.col.map((colId, col) =>
      layers.reduce(
        (cell, { fields, cells }) => withFields(cell, fields.get(`${rowId}:${colId}`), cells[row][col]),
        baseCells[row][col],
      ),
    ),
  );
  return { data, colWidthsGU: mergeWidths(lineIds.col, base, winner, loser), lineIds };
}

const rearrangeTable = (table: TableContent, lineIds: LineIds): TableContent => ({
  ...table,
  data: readInOrder(table, lineIds),
  lineIds,
});

/** Whether somebody has removed what the edit wrote into, or all that it has left of the table. */
export function needsWholeTable(edit: TableEdit, current: TableContent) {
  const [edited, own] = [edit.tableEdit.lineIds, getLineIds(current)];
  const hasNothingLeft = AXES.some((axis) => intersection(edited[axis], own[axis]).length === 0);
  return hasNothingLeft || getStrayCells(edit, current).some(({ cell }) => cell.value !== null);
}

/** Both ends of an edit, where all that it left alone is as the table has it now. */
export function completeEdit({ tableBase, tableEdit }: TableEdit, current: TableContent) {
  const edited = completeExcerpt(tableEdit, rearrangeTable(current, tableEdit.lineIds));
  return { edited, base: completeExcerpt(tableBase, rearrangeTable(edited, tableBase.lineIds)) };
}

/** The removed lines without which a formula in one of the cells would lose a reference. */
function getNeededLines(table: TableContent, cellNames: ReadonlySet<string>, { tableBase, tableEdit }: TableEdit) {
  const [ids, size] = [getLineIds(table), getTableSize(table.data)];
  const references = table.data.flatMap((line, row) =>
    line.flatMap(({ value }, col) =>
      isFormula(value) && cellNames.has(nameCell(ids, { row, col })) ? getCellReferences(value, size) : [],
    ),
  );
  const find = (axis: TableAxis) => {
    const removed = difference(tableBase.lineIds[axis], tableEdit.lineIds[axis]);
    const named = references.map(({ bounds }) => getSpanIndexes(bounds[axis]).map((index) => ids[axis][index]));
    return named.filter((lineIds) => isSubset(removed, lineIds)).flat();
  };
  return { row: find('row'), col: find('col') };
}

/**
 * The undo or redo of an edit, laid over what others have made of the table since: where both touched a cell, theirs holds.
 * `written` names cells that others have written since, maybe with the very words that stood there before.
 */
export function replayTableEdit(
  edit: TableEdit,
  current: TableContent,
  written: ReadonlySet<string> = new Set(),
): TableContent {
  const names = getCellNames(edit.tableEdit);
  const former = rearrangeTable(completeEdit(edit, current).base, getLineIds(current));
  const [left, standing] = [former, current].map((table) => arrangeCells(table, edit.tableEdit.lineIds));
  // A formula follows the lines that others put in or move. That is no writing of theirs.
  const hasOnlyFollowed = ({ row, col }: CellCoords) =>
    isFormula(standing[row][col].value) && standing[row][col].value === left[row][col].value;
  const spared = edit.tableEdit.cells.filter((cell, index) => written.has(names[index]) && !hasOnlyFollowed(cell));
  // A row that somebody has removed does not come back for an undone edit of one of its cells.
  const cells = difference(edit.tableEdit.cells, [...getStrayCells(edit, current), ...spared]);
  const tableEdit = { ...edit.tableEdit, cells };
  const { base, edited } = completeEdit({ ...edit, tableEdit }, current);
  const merged = mergeTables(base, current, edited, getNeededLines(current, written, edit));

  const lineIds = getLineIds(merged);
  if (isEqual(lineIds, getLineIds(current))) return merged;

  // A row that comes back is not new to the sums that the step has left alone: they do not count it.
  const [replayed, others] = [new Set(getCellNames(tableEdit)), readInOrder(current, lineIds, false)];
  const data = merged.data.map((line, row) =>
    line.map((cell, col) => (replayed.has(nameCell(lineIds, { row, col })) ? cell : others[row][col])),
  );
  return { ...merged, data };
}
