import { AGGREGATE_FUNCTIONS } from './functions/aggregateFunctions.ts';
import { DATE_FUNCTIONS } from './functions/dateFunctions.ts';
import { FINANCE_FUNCTIONS } from './functions/financeFunctions.ts';
import { LOGIC_FUNCTIONS } from './functions/logicFunctions.ts';
import { LOOKUP_FUNCTIONS } from './functions/lookupFunctions.ts';
import { MATH_FUNCTIONS } from './functions/mathFunctions.ts';
import { TEXT_FUNCTIONS } from './functions/textFunctions.ts';

export const FORMULA_FUNCTIONS = new Map(
  [
    AGGREGATE_FUNCTIONS,
    DATE_FUNCTIONS,
    FINANCE_FUNCTIONS,
    LOGIC_FUNCTIONS,
    LOOKUP_FUNCTIONS,
    MATH_FUNCTIONS,
    TEXT_FUNCTIONS,
  ].flatMap((family) => Object.entries(family)),
);

/** Shortest first, then by the alphabet. */
export const formulaFunctionNames = [...FORMULA_FUNCTIONS.keys()].sort().sort((a, b) => a.length - b.length);
