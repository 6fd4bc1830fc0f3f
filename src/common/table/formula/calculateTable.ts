import { isEqual } from 'es-toolkit';
import { fromLocalDate, toTimeOfDay } from '../cellTypes/dateNumbers.ts';
import { isCheckboxText } from '../cellTypes/tableCellTypeUtils.ts';
import { readStoredText, type TypingResult } from '../cellTypes/tableInputGeneralUtils.ts';
import { getRawTextFromCellContentString } from '../tableCellContentStringUtils.ts';
import {
  getCellTypeName,
  getTableSize,
  isCellTypeCheckbox,
  isCellTypeNumeric,
  isFormula,
  isFormulaCell,
} from '../tableCellDataPropertyUtils.ts';
import { rememberPerCell } from '../tableCellMemory.ts';
import type { Bounds, Span } from '../tableCellSelectionUtils.ts';
import type { CellCoords, CellTypeObject, TableCell, TableData } from '../tableTypes.ts';
import type { Reference } from './cellNames.ts';
import { evaluate } from './evaluate.ts';
import { getReferenceBounds } from './formulaReferences.ts';
import {
  catchFormulaError,
  FormulaError,
  fail,
  isSameScalar,
  type Scalar,
  setReader,
  toScalar,
  type Unit,
  withUnit,
} from './formulaValues.ts';
import { type FormulaOrder, orderFormulas } from './orderFormulas.ts';
import type { Expression } from './parseFormula.ts';
import { BEYOND_BUDGET, getBudget, startBudget } from './readingBudget.ts';

export function getUnitOfType({ name, currency, hasTime, dateFormat }: CellTypeObject): Unit | undefined {
  if (name === 'CURRENCY') return { kind: 'currency', currency };
  if (name === 'PERCENTAGE') return { kind: 'percent' };
  if (name !== 'DATE_TIME') return undefined;
  if (dateFormat === 'NONE') return { kind: 'time' };
  return { kind: hasTime ? 'dateTime' : 'date' };
}

function toQuantity(cell: TableCell, { newCellType, amount, otherTypeOptions }: TypingResult) {
  const own = getCellTypeName(cell);
  // A date may also be stored as milliseconds. "9.30" is none, but the time as Germans and others write it.
  if (own === 'DATE_TIME' && newCellType === 'NUMBER' && !cell.value?.includes('.'))
    return withUnit(fromLocalDate(new Date(amount)), { kind: 'date' });

  const isOwnType = own === newCellType || (isCellTypeNumeric(own) && isCellTypeNumeric(newCellType));
  const unit = getUnitOfType(isOwnType && cell.type ? cell.type : { name: newCellType, ...otherTypeOptions });
  return withUnit(unit?.kind === 'time' ? toTimeOfDay(amount) : amount, unit);
}

/** What formulas see in a cell that holds no formula. */
const readCell = rememberPerCell((cell, locale): Scalar => {
  const text = getRawTextFromCellContentString(cell.value);
  if (!text) return isCellTypeCheckbox(cell) ? false : null;
  if (isCheckboxText(text)) return text.toLowerCase() === 'true';
  const typed = readStoredText(text, locale);
  return typed ? catchFormulaError(() => toQuantity(cell, typed)) : text;
});

export type Calculation = {
  data: TableData;
  locale: string;
  /** What formulas see in each cell. A row in which nothing has changed stays the same object. */
  values: Scalar[][];
  order: FormulaOrder;
  /** What this calculation, and all that it goes on from, have left of the values that may be read. */
  budget: number;
};

const CYCLE = new FormulaError('#CYCLE!');

/** Notes for each column between which rows values have changed. */
function createChangeLog() {
  const changed: (Span | undefined)[] = [];
  return {
    add({ row, col }: CellCoords) {
      const { first, last } = changed[col] ?? { first: row, last: row };
      changed[col] = { first: Math.min(first, row), last: Math.max(last, row) };
    },
    reaches({ row, col }: Bounds) {
      for (let at = col.first; at <= col.last; at++) {
        const rows = changed[at];
        if (rows && rows.first <= row.last && row.first <= rows.last) return true;
      }
      return false;
    },
  };
}

/**
 * The time is what the reader's clock shows. An earlier calculation, of this table or of any other, leaves only that to
 * calculate which differs from it.
 */
export function calculateTable(data: TableData, locale: string, time: number, earlier?: Calculation): Calculation {
  setReader(locale, time);
  const size = getTableSize(data);
  const earlierSize = getTableSize(earlier?.data ?? []);
  // The calculation of a larger table is of no use here: its formulas may refer to cells that are gone.
  const isUsable =
    earlier?.locale === locale && earlier.budget >= 0 && earlierSize.row <= size.row && earlierSize.col <= size.col;
  const known = isUsable ? earlier : undefined;
  startBudget(known?.budget);
  const values = data.map((cells, row): Scalar[] => {
    const line = known?.values[row] ?? [];
    return line.length === size.col ? line : cells.map((_cell, col) => line[col] ?? null);
  });
  const changes = createChangeLog();
  const editedFormulas = new Set<string>();

  function setValue(cell: CellCoords, value: Scalar) {
    const { row, col } = cell;
    if (isSameScalar(values[row][col], value)) return;
    if (values[row] === known?.values[row]) values[row] = [...values[row]];
    values[row][col] = value;
    changes.add(cell);
  }

  function readCells(reference: Reference) {
    const { row, col } = getReferenceBounds(reference, size) ?? fail('#REF!');
    return values.slice(row.first, row.last + 1).map((cells) => cells.slice(col.first, col.last + 1));
  }

  const calculateFormula = (cell: CellCoords, expression: Expression | FormulaError) =>
    expression instanceof FormulaError
      ? expression
      : catchFormulaError(() => toScalar(evaluate(expression, { cell, readCells })));

  let hasSameFormulas = isEqual(earlierSize, size);
  for (const [row, cells] of data.entries()) {
    const knownCells = known?.data[row];
    if (cells === knownCells) continue;
    for (const [col, cell] of cells.entries()) {
      const knownCell = knownCells?.[col];
      if (cell === knownCell) continue;
      if (!knownCell) changes.add({ row, col });
      if (!isFormula(cell.value)) setValue({ row, col }, readCell(cell, locale));
      if (cell.value === knownCell?.value) continue;
      if (isFormula(cell.value)) editedFormulas.add(`${row}:${col}`);
      hasSameFormulas &&= !isFormula(cell.value) && !isFormulaCell(knownCell);
    }
  }

  const order = known && hasSameFormulas ? known.order : orderFormulas(data, size);
  for (const { cell } of order.cyclic) setValue(cell, CYCLE);
  for (const { cell, expression, areas, isVolatile } of order.sound) {
    if (!isVolatile && !areas.some(changes.reaches) && !editedFormulas.has(`${cell.row}:${cell.col}`)) continue;
    if (getBudget() >= 0) setValue(cell, calculateFormula(cell, expression));
    // The formula itself may have dropped the error of going beyond the budget.
    if (getBudget() < 0) setValue(cell, BEYOND_BUDGET);
  }
  // What earlier calculations have read counts only as long as it fits: no state may depend on the way that led to it.
  if (known && getBudget() < 0) return calculateTable(data, locale, time);
  return { data, locale, values, order, budget: getBudget() };
}
