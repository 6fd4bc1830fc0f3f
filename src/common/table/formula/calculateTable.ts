import { fromLocalDate } from '../cellTypes/dateNumbers.ts';
import { isCheckboxText } from '../cellTypes/tableCellTypeUtils.ts';
import { readStoredText, type TypingResult } from '../cellTypes/tableInputGeneralUtils.ts';
import { getRawTextFromCellContentString } from '../tableCellContentStringUtils.ts';
import {
  getCellTypeName,
  getTableSize,
  isCellTypeCheckbox,
  isCellTypeNumeric,
  isFormula,
} from '../tableCellDataPropertyUtils.ts';
import { rememberPerCell } from '../tableCellMemory.ts';
import { getSpanIndexes } from '../tableCellSelectionUtils.ts';
import type { CellCoords, CellTypeObject, TableCell, TableData } from '../tableTypes.ts';
import type { Reference } from './cellNames.ts';
import { evaluate } from './evaluate.ts';
import { getReferenceBounds, readReferences } from './formulaReferences.ts';
import {
  catchFormulaError,
  FormulaError,
  fail,
  isError,
  type Scalar,
  toScalar,
  type Unit,
  withUnit,
} from './formulaValues.ts';
import { parseFormula } from './parseFormula.ts';

function getUnitOfType({ name, currency, hasTime, dateFormat }: CellTypeObject): Unit | undefined {
  if (name === 'CURRENCY') return { kind: 'currency', currency };
  if (name === 'PERCENTAGE') return { kind: 'percent' };
  if (name !== 'DATE_TIME') return undefined;
  if (dateFormat === 'NONE') return { kind: 'time' };
  return { kind: hasTime ? 'dateTime' : 'date' };
}

function toQuantity(cell: TableCell, { newCellType, amount, otherTypeOptions }: TypingResult) {
  const own = getCellTypeName(cell);
  // A date may also be stored as milliseconds.
  if (own === 'DATE_TIME' && newCellType === 'NUMBER')
    return withUnit(fromLocalDate(new Date(amount)), { kind: 'date' });

  const isOwnType = own === newCellType || (isCellTypeNumeric(own) && isCellTypeNumeric(newCellType));
  const unit = getUnitOfType(isOwnType && cell.type ? cell.type : { name: newCellType, ...otherTypeOptions });
  return withUnit(unit?.kind === 'time' ? amount % 1 : amount, unit);
}

/** What formulas see in a cell that holds no formula. */
const readCell = rememberPerCell((cell, locale): Scalar => {
  const text = getRawTextFromCellContentString(cell.value);
  if (!text) return isCellTypeCheckbox(cell) ? false : null;
  if (isCheckboxText(text)) return text.toLowerCase() === 'true';
  const typed = readStoredText(text, locale);
  return typed ? catchFormulaError(() => toQuantity(cell, typed)) : text;
});

const readFormula = rememberPerCell(({ value }) => {
  const formula = value ?? '';
  return { expression: catchFormulaError(() => parseFormula(formula)), references: readReferences(formula) };
});

/** The value of every cell, formulas calculated. */
export function calculateTable(data: TableData, locale: string): Scalar[][] {
  const size = getTableSize(data);
  // Undefined stands for a formula that is still to be calculated.
  const values = data.map((cells) => cells.map((cell) => (isFormula(cell.value) ? undefined : readCell(cell, locale))));
  const getFormula = ({ row, col }: CellCoords) => readFormula(data[row][col], locale);

  function readCells(reference: Reference) {
    const bounds = getReferenceBounds(reference, size) ?? fail('#REF!');
    return getSpanIndexes(bounds.row).map((row) => getSpanIndexes(bounds.col).map((col) => values[row][col] ?? null));
  }

  /** The formulas among the cells that a formula refers to. */
  function getPrecedents(cell: CellCoords) {
    const precedents: CellCoords[] = [];
    for (const reference of getFormula(cell).references) {
      const bounds = getReferenceBounds(reference, size);
      if (!bounds) continue;
      for (let row = bounds.row.first; row <= bounds.row.last; row++) {
        for (let col = bounds.col.first; col <= bounds.col.last; col++) {
          if (isFormula(data[row][col].value)) precedents.push({ row, col });
        }
      }
    }
    return precedents;
  }

  function calculateCell(cell: CellCoords, precedents: CellCoords[]): Scalar {
    const cycle = precedents
      .map(({ row, col }) => values[row][col])
      .find((value) => isError(value) && value.code === '#CYCLE!');
    if (cycle) return cycle;
    const { expression } = getFormula(cell);
    return expression instanceof FormulaError
      ? expression
      : catchFormulaError(() => toScalar(evaluate(expression, readCells)));
  }

  // With a stack of its own, because a chain of formulas can be as long as the table is large.
  function calculateFrom(start: CellCoords, cycle: FormulaError) {
    const stack: { cell: CellCoords; precedents: CellCoords[]; next: number }[] = [];

    function enter(cell: CellCoords) {
      if (values[cell.row][cell.col] !== undefined) return;
      // Whoever reads the cell before it is done is part of a cycle.
      values[cell.row][cell.col] = cycle;
      stack.push({ cell, precedents: getPrecedents(cell), next: 0 });
    }

    enter(start);
    for (let top = stack.at(-1); top; top = stack.at(-1)) {
      if (top.next < top.precedents.length) enter(top.precedents[top.next++]);
      else {
        values[top.cell.row][top.cell.col] = calculateCell(top.cell, top.precedents);
        stack.pop();
      }
    }
  }

  const cycle = new FormulaError('#CYCLE!');
  return data.map((cells, row) =>
    cells.map((_cell, col) => {
      if (values[row][col] === undefined) calculateFrom({ row, col }, cycle);
      return values[row][col] ?? null;
    }),
  );
}
