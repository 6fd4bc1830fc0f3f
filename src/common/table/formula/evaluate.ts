import { getStartCell } from '../tableCellSelectionUtils.ts';
import type { CellCoords } from '../tableTypes.ts';
import { getReferenceRange, type Reference } from './cellNames.ts';
import { FORMULA_FUNCTIONS } from './formulaFunctions.ts';
import { catchFormulaError, fail, type Matrix, type Value, withUnit } from './formulaValues.ts';
import { BINARY_OPERATIONS, UNARY_OPERATIONS } from './operators.ts';
import type { CallExpression, Expression } from './parseFormula.ts';
import { spendOn } from './readingBudget.ts';

function call(name: string, args: Value[]) {
  const called = FORMULA_FUNCTIONS.get(name) ?? fail('#NAME?', `Unknown function ${name}`);
  if (!called.takesCount(args.length)) fail('#N/A', `Write it as ${name}(${called.parameters})`);
  const result = called.run(...args);
  return typeof result === 'number' ? withUnit(result) : result;
}

/** Answers a function that asks where a cell is. Without an argument it asks about the formula's own cell. */
function readPlace({ name, args: [arg, ...others] }: CallExpression, cell: CellCoords) {
  const read = FORMULA_FUNCTIONS.get(name)?.readPlace;
  if (!read || others.length > 0) return undefined;
  if (!arg) return read(cell);
  return arg.kind === 'reference' ? read(getStartCell(getReferenceRange(arg.reference))) : undefined;
}

type Surroundings = {
  /** The cell that holds the formula. */
  cell: CellCoords;
  readCells: (reference: Reference) => Matrix;
};

/** Never throws for a fault of the formula: an error is a value, which `IFERROR` or an unchosen branch may drop. */
export function evaluate(root: Expression, { cell, readCells }: Surroundings): Value {
  const getValue = (expression: Expression): Value => catchFormulaError(() => calculate(expression));

  function calculate(expression: Expression): Value {
    switch (expression.kind) {
      case 'value':
        return expression.value;
      case 'reference':
        return spendOn(readCells(expression.reference));
      case 'unary':
        return UNARY_OPERATIONS[expression.operator](calculate(expression.operand));
      case 'binary':
        return spendOn(BINARY_OPERATIONS[expression.operator](calculate(expression.left), calculate(expression.right)));
      case 'call':
        return spendOn(readPlace(expression, cell) ?? call(expression.name, expression.args.map(getValue)));
    }
  }

  return getValue(root);
}
