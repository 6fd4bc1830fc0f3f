/*
 * Turns the text of a formula into a tree of expressions by recursive descent. The tokens are read
 * from left to right through one shared `position`, and each reader leaves it behind what it has
 * read. Binary operators are read level by level, from the loosest down to signs, percent signs
 * and single operands, where brackets and arguments start again at the loosest level. Broken
 * syntax throws, while an unknown name or a lost reference becomes an error value within the tree.
 */
import { parseReference, type Reference } from './cellNames.ts';
import { FormulaError, fail, type Scalar } from './formulaValues.ts';
import { type Token, tokenize } from './tokenize.ts';

/** The operators, from the loosest binding to the tightest. */
const BINARY_LEVELS = [['=', '<>', '<', '>', '<=', '>='], ['&'], ['+', '-'], ['*', '/'], ['^']] as const;

/**
 * Derived from the levels, so a new operator there also demands an entry in `BINARY_OPERATIONS`.
 */
export type BinaryOperator = (typeof BINARY_LEVELS)[number][number];
export type UnaryOperator = '+' | '-' | '%';

export type CallExpression = { kind: 'call'; name: string; args: Expression[] };

export type Expression =
  | { kind: 'value'; value: Scalar }
  | { kind: 'reference'; reference: Reference }
  | { kind: 'unary'; operator: UnaryOperator; operand: Expression }
  | { kind: 'binary'; operator: BinaryOperator; left: Expression; right: Expression }
  | CallExpression;

// These limits keep the depth of the recursion, here and in the evaluation, within every platform's stack.
const MAX_TOKEN_COUNT = 1000;
/**
 * Each bracket can start a further descent through all levels, hence a limit of its own.
 */
const MAX_BRACKET_COUNT = 128;

const constant = (value: Scalar): Expression => ({ kind: 'value', value });

/**
 * The error is a value and is not thrown, so the rest of the formula can still be read.
 */
function readName(name: string): Expression {
  if (name === 'TRUE' || name === 'FALSE') return constant(name === 'TRUE');
  return constant(new FormulaError('#NAME?', `Unknown name ${name}`));
}

function readText(quoted: string) {
  // Inside the outer marks, a quotation mark must be doubled: `"a ""b"""` gives `a "b"`.
  if (!/^"(?:[^"]|"")*"$/.test(quoted)) fail('#ERROR!', 'A quotation mark is missing');
  return constant(quoted.slice(1, -1).replaceAll('""', '"'));
}

const failAt = (token?: Token) =>
  fail('#ERROR!', token ? `The formula has an unexpected ${token.text}` : 'The formula is incomplete');

/** Takes a formula with its leading "=". Throws a `FormulaError` for one that cannot be read. */
export function parseFormula(formula: string): Expression {
  // Spaces are dropped first, so `position` counts only tokens with a meaning.
  const tokens = tokenize(formula.slice(1)).filter(({ kind }) => kind !== 'space');
  const brackets = tokens.filter(({ text }) => text === '(');
  if (tokens.length > MAX_TOKEN_COUNT || brackets.length > MAX_BRACKET_COUNT)
    fail('#ERROR!', 'The formula is too long');
  let position = 0;

  // Moves on only if the next token is one of the symbols, and otherwise returns undefined and
  // leaves the position as it was.
  function take<Text extends string>(...symbols: readonly Text[]) {
    const found = symbols.find((symbol) => symbol === tokens[position]?.text);
    if (found) position++;
    return found;
  }

  // The argument is read before the call, so the closing bracket is looked for after the content.
  function closed<Result>(inside: Result) {
    return take(')') ? inside : failAt(tokens[position]);
  }

  function readArguments(): Expression[] {
    if (take(')')) return [];
    const args = [];
    do {
      // A place left empty counts as null, so `F(1,,2)` has three arguments, while `F()` has none.
      const isLeftOut = [',', ';', ')'].includes(tokens[position]?.text);
      args.push(isLeftOut ? constant(null) : readLevel());
    } while (take(',', ';'));
    return closed(args);
  }

  function readOperand(): Expression {
    if (take('(')) return closed(readLevel());
    // Past the last token this is undefined, which ends in the message that the formula is
    // incomplete.
    const token: Token | undefined = tokens[position++];
    switch (token?.kind) {
      case 'number':
        // A number too large to hold would be Infinity and becomes #NUM! instead.
        return constant(Number.isFinite(+token.text) ? +token.text : new FormulaError('#NUM!'));
      case 'text':
        return readText(token.text);
      case 'reference':
        return { kind: 'reference', reference: parseReference(token.text) };
      case 'lostReference':
        return constant(new FormulaError('#REF!', 'The formula refers to a cell that was deleted'));
      case 'name': {
        const name = token.text.toUpperCase();
        // Whether a function of this name exists is not checked here.
        return take('(') ? { kind: 'call', name, args: readArguments() } : readName(name);
      }
      default:
        return failAt(token);
    }
  }

  // "%" binds tighter than a sign, and a sign tighter than "^": -2^2 is read as (-2)^2.
  function readUnary(): Expression {
    const operator = take('+', '-');
    if (operator) return { kind: 'unary', operator, operand: readUnary() };
    let operand = readOperand();
    while (take('%')) operand = { kind: 'unary', operator: '%', operand };
    return operand;
  }

  function readLevel(level = 0): Expression {
    if (level === BINARY_LEVELS.length) return readUnary();
    const operators: readonly BinaryOperator[] = BINARY_LEVELS[level];
    let left = readLevel(level + 1);
    // The right side is read one level tighter, which groups from the left: 10-4-3 is (10-4)-3,
    // and 2^3^2 is (2^3)^2.
    for (let operator = take(...operators); operator; operator = take(...operators)) {
      left = { kind: 'binary', operator, left, right: readLevel(level + 1) };
    }
    return left;
  }

  const expression = readLevel();
  // A token left over, as in "1 2", means that the formula did not end where its expression did.
  return position < tokens.length ? failAt(tokens[position]) : expression;
}
