import { isFormula } from '../tableCellDataPropertyUtils.ts';
import { rememberPerCell } from '../tableCellMemory.ts';
import type { Bounds } from '../tableCellSelectionUtils.ts';
import type { CellCoords, TableData } from '../tableTypes.ts';
import { FORMULA_FUNCTIONS } from './formulaFunctions.ts';
import { getReferenceBounds } from './formulaReferences.ts';
import { catchFormulaError, FormulaError } from './formulaValues.ts';
import { type Expression, parseFormula } from './parseFormula.ts';
import { BEYOND_BUDGET, trySpend, trySpendOnFormula } from './readingBudget.ts';

const VOLATILE_FUNCTIONS = ['NOW', 'TODAY'];

type Formula = {
  cell: CellCoords;
  expression: Expression | FormulaError;
  /** The cells that the formula refers to. */
  areas: Bounds[];
  /** Whether the formula gives another result at another time, though no cell has changed. */
  isVolatile: boolean;
};

export type FormulaOrder = {
  /** Formulas that can be calculated, each after all that it refers to. */
  sound: Formula[];
  /** Formulas of a cycle, and those that depend on one. */
  cyclic: Formula[];
};

/** An expression and all that it is made of. */
function listExpressions(expression: Expression): Expression[] {
  switch (expression.kind) {
    case 'unary':
      return [expression, ...listExpressions(expression.operand)];
    case 'binary':
      return [expression, ...listExpressions(expression.left), ...listExpressions(expression.right)];
    case 'call':
      // A function that asks where a cell is does not depend on what the cell holds.
      if (FORMULA_FUNCTIONS.get(expression.name)?.readPlace) return [expression];
      return [expression, ...expression.args.flatMap(listExpressions)];
    default:
      return [expression];
  }
}

const readFormula = rememberPerCell(({ value }) => {
  const expression = catchFormulaError(() => parseFormula(value ?? ''));
  const parts = expression instanceof FormulaError ? [] : listExpressions(expression);
  return {
    expression,
    references: parts.flatMap((part) => (part.kind === 'reference' ? [part.reference] : [])),
    isVolatile: parts.some((part) => part.kind === 'call' && VOLATILE_FUNCTIONS.includes(part.name)),
  };
});

function findFormulas(data: TableData, size: CellCoords) {
  return data.map((cells, row) =>
    cells.map((cell, col): Formula | undefined => {
      if (!isFormula(cell.value)) return undefined;
      if (!trySpendOnFormula(cell.value))
        return { cell: { row, col }, expression: BEYOND_BUDGET, areas: [], isVolatile: false };
      const { references, ...formula } = readFormula(cell, '');
      const areas = references.flatMap((reference) => getReferenceBounds(reference, size) ?? []);
      return { ...formula, areas, cell: { row, col } };
    }),
  );
}

export function orderFormulas(data: TableData, size: CellCoords): FormulaOrder {
  const formulas = findFormulas(data, size);
  const hasFormulas = data[0].map((_cell, col) => formulas.some((line) => line[col]));
  const order: FormulaOrder = { sound: [], cyclic: [] };
  const states = new Map<Formula, 'begun' | 'sound' | 'cyclic'>();

  function getPrecedents({ areas }: Formula) {
    const precedents: Formula[] = [];
    for (const { row, col } of areas) {
      for (let c = col.first; c <= col.last; c++) {
        if (!hasFormulas[c]) continue;
        if (!trySpend(row.last - row.first)) return [];
        for (let r = row.first; r <= row.last; r++) {
          const precedent = formulas[r][c];
          if (precedent) precedents.push(precedent);
        }
      }
    }
    return precedents;
  }

  // The search has a stack of its own, because a chain of formulas can be as long as the table is large.
  const stack: { formula: Formula; precedents: Formula[]; next: number }[] = [];
  function begin(formula: Formula) {
    if (states.has(formula)) return;
    states.set(formula, 'begun');
    stack.push({ formula, precedents: getPrecedents(formula), next: 0 });
  }

  for (const start of formulas.flat()) {
    if (start) begin(start);
    for (let top = stack.at(-1); top; top = stack.at(-1)) {
      if (top.next < top.precedents.length) begin(top.precedents[top.next++]);
      else {
        // A precedent that is only begun waits for this formula, which closes a cycle.
        const state = top.precedents.every((each) => states.get(each) === 'sound') ? 'sound' : 'cyclic';
        states.set(top.formula, state);
        order[state].push(top.formula);
        stack.pop();
      }
    }
  }
  return order;
}
