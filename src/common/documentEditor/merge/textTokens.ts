import { isEqualJson } from '../../utils/equality.ts';
import { createTextNode } from '../conversion/convertSimpleString.ts';
import type { JsonNode } from '../jsonContent.ts';
import { getIdentity } from './blockIdentity.ts';
import { findSingles } from './followMoves.ts';
import type { Line, PathNode } from './textLines.ts';

/** A stretch of a line. The last one of a line has its path. */
export type Piece = {
  nodes: JsonNode[];
  path?: PathNode[];
  /** Ends a line only where there is something to end. */
  isLoose?: boolean;
};

/** Two pieces with one sign are the same to a reader. */
export type SignedPiece = Piece & { sign: string };

/**
 * A word, a sign or a line break, with the blanks behind it. Both are nodes, because their marks may change within.
 * The end of a line has a path and no text.
 */
export type Token = Piece & { text: string; gap: JsonNode[] };

export const isEnd = ({ text, path }: Token) => !!path && !text;

/** Scripts that put no blanks between words are taken sign by sign. */
const LETTER =
  '(?:(?![\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}\\p{sc=Thai}\\p{sc=Lao}\\p{sc=Khmr}\\p{sc=Mymr}])[\\p{L}\\p{M}\\p{N}_])';
const SIGN = '\\p{RI}{2}|[^\\s](?:[\\p{M}\\p{EMod}\\ufe0f]|\\u200d[^\\s])*';
const TOKEN = new RegExp(`(${LETTER}+|${SIGN}|^)(\\s*)`, 'gu');
const [STARTS_WORD, ENDS_WORD] = [new RegExp(`^${LETTER}`, 'u'), new RegExp(`${LETTER}$`, 'u')];

/** Cuts a run of text into pieces, from its start to its end. */
function createCutter(nodes: readonly JsonNode[]) {
  let [index, offset] = [0, 0];
  return (length: number): JsonNode[] => {
    const pieces: JsonNode[] = [];
    for (let left = length; left > 0; ) {
      const { text = '' } = nodes[index];
      const piece = text.slice(offset, offset + left);
      if (piece) pieces.push({ ...nodes[index], text: piece });
      left -= piece.length;
      offset += piece.length;
      if (offset === text.length) [index, offset] = [index + 1, 0];
    }
    return pieces;
  };
}

function tokenizeRun(nodes: readonly JsonNode[]): Token[] {
  const whole = nodes.map(({ text }) => text).join('');
  const cut = createCutter(nodes);
  const tokens: Token[] = [];
  for (const [{ length }, text, blanks] of whole.matchAll(TOKEN)) {
    if (length > 0) tokens.push({ text, nodes: cut(text.length), gap: cut(blanks.length) });
  }
  return tokens;
}

/**
 * Where a piece ends depends on the text alone, so that a new word moves no other end. Most end with a sentence or a
 * comma, and those of a text without such signs after any word that ends in one of these letters.
 */
const PIECE_END = /[\p{P}hp0]\s+(?=\S)/gu;

export function cutIntoPieces({ path, content }: Line): SignedPiece[] {
  const pieces: Piece[] = [{ nodes: [] }];
  for (const node of content) {
    const { text = '' } = node;
    let start = 0;
    for (const { 0: match, index } of text.matchAll(PIECE_END)) {
      pieces[pieces.length - 1].nodes.push({ ...node, text: text.slice(start, index + match.length) });
      pieces.push({ nodes: [] });
      start = index + match.length;
    }
    pieces[pieces.length - 1].nodes.push(start > 0 ? { ...node, text: text.slice(start) } : node);
  }
  pieces[pieces.length - 1].path = path;
  return pieces.map((piece) => ({ ...piece, sign: getIdentity(piece.nodes) + getIdentity(piece.path) }));
}

function tokenizePiece({ nodes, path }: Piece): Token[] {
  const tokens: Token[] = [];
  let start = 0;
  for (const [index, node] of [...nodes, undefined].entries()) {
    if (node?.text !== undefined) continue;
    for (const token of tokenizeRun(nodes.slice(start, index))) tokens.push(token);
    if (node) tokens.push({ text: JSON.stringify(node), nodes: [node], gap: [] });
    start = index + 1;
  }
  if (path) tokens.push({ text: '', nodes: [], gap: [], path });
  return tokens;
}

/** From that many pieces on, what repeats itself or was rewritten is no longer searched word by word. */
export const MANY_PIECES = 5000;

/** The words of texts that have much in common. A piece that each of them has once is one word. */
export function tokenize(texts: readonly (readonly SignedPiece[])[]): Token[][] {
  const isLong = texts.some(({ length }) => length >= MANY_PIECES);
  const singles = isLong ? [] : texts.map((pieces) => findSingles(pieces.map(({ sign }) => sign)));
  return texts.map((pieces) =>
    pieces.flatMap(({ sign, ...piece }) => {
      const isWhole = piece.nodes.length > 0 && singles.every((places) => places.has(sign));
      return isWhole ? [{ ...piece, text: sign, gap: [] }] : tokenizePiece(piece);
    }),
  );
}

/** The text of a line from its pieces. Words that nothing parts any more get a blank between them. */
export function joinNodes(pieces: readonly JsonNode[][]): JsonNode[] {
  const joined: JsonNode[] = [];
  for (const [index, nodes] of pieces.entries()) {
    const last = pieces[index - 1]?.at(-1);
    const isStuck = STARTS_WORD.test(nodes[0].text ?? '') && ENDS_WORD.test(last?.text?.slice(-2) ?? '');
    for (const node of isStuck ? [createTextNode(' ', last?.marks), ...nodes] : nodes) {
      const previous = joined.at(-1);
      const isContinued = !!previous?.text && !!node.text && isEqualJson(previous.marks, node.marks);
      if (isContinued) previous.text += node.text ?? '';
      else joined.push({ ...node });
    }
  }
  return joined;
}
