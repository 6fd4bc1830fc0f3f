import type { Reference } from './cellNames.ts';
import { FORMULA_FUNCTIONS } from './formulaFunctions.ts';
import { catchFormulaError, fail, type Matrix, type Value, withUnit } from './formulaValues.ts';
import { BINARY_OPERATIONS, UNARY_OPERATIONS } from './operators.ts';
import type { Expression } from './parseFormula.ts';

function call(name: string, args: Value[]) {
  const called = FORMULA_FUNCTIONS.get(name) ?? fail('#NAME?', `Unknown function ${name}`);
  if (!called.takesCount(args.length)) fail('#N/A', `Write it as ${name}(${called.parameters})`);
  const result = called.run(...args);
  return typeof result === 'number' ? withUnit(result) : result;
}

/** Never throws for a fault of the formula: an error is a value, which `IFERROR` or an unchosen branch may drop. */
export function evaluate(root: Expression, readCells: (reference: Reference) => Matrix): Value {
  const getValue = (expression: Expression): Value => catchFormulaError(() => calculate(expression));

  function calculate(expression: Expression): Value {
    switch (expression.kind) {
      case 'value':
        return expression.value;
      case 'reference':
        return readCells(expression.reference);
      case 'unary':
        return UNARY_OPERATIONS[expression.operator](calculate(expression.operand));
      case 'binary':
        return BINARY_OPERATIONS[expression.operator](calculate(expression.left), calculate(expression.right));
      case 'call':
        return call(expression.name, expression.args.map(getValue));
    }
  }

  return getValue(root);
}
