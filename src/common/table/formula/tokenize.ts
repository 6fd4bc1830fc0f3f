const CELL = String.raw`\$?[a-z]{1,3}\$?\d{1,7}`;
const COLUMN = String.raw`\$?[a-z]{1,3}`;

/**
 * The patterns are tried in this order. The last takes all that is left, so that a half-typed formula has tokens too.
 */
const TOKEN_PATTERNS = {
  space: String.raw`\s+`,
  text: '"(?:[^"]|"")*"?',
  reference: String.raw`(?:${CELL}(?:\s*:\s*${CELL})?|${COLUMN}:${COLUMN})(?![\w.(])`,
  number: String.raw`(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?`,
  name: String.raw`[a-z_][\w.]*`,
  lostReference: '#REF!',
  symbol: '<>|<=|>=|[^]',
};

type TokenKind = keyof typeof TOKEN_PATTERNS;
export type Token = { kind: TokenKind; text: string; start: number; end: number };

const KINDS = Object.keys(TOKEN_PATTERNS) as TokenKind[];
const TOKEN = new RegExp(KINDS.map((kind) => `(${TOKEN_PATTERNS[kind]})`).join('|'), 'gi');

/** The tokens joined give the formula back. */
export const tokenize = (formula: string): Token[] =>
  Array.from(formula.matchAll(TOKEN), (match) => ({
    kind: KINDS[match.findIndex((group, position) => position > 0 && group !== undefined) - 1],
    text: match[0],
    start: match.index,
    end: match.index + match[0].length,
  }));
