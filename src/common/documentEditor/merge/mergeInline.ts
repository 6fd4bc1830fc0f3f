import { isEqualJson } from '../../utils/equality.ts';
import { matchSequences } from '../../utils/matchSequences.ts';
import { createTextNode } from '../conversion/convertSimpleString.ts';
import type { JsonNode } from '../jsonContent.ts';
import { mergeSequences } from './mergeSequences.ts';

/** A word, a sign or a line break, with the blanks behind it. Both are nodes, because their marks may change within. */
type Token = { text: string; nodes: JsonNode[]; gap: JsonNode[] };

/** Scripts that put no blanks between words are taken sign by sign. */
const LETTER =
  '(?:(?![\\p{sc=Han}\\p{sc=Hira}\\p{sc=Kana}\\p{sc=Thai}\\p{sc=Lao}\\p{sc=Khmr}\\p{sc=Mymr}])[\\p{L}\\p{M}\\p{N}_])';
const SIGN = '\\p{RI}{2}|[^\\s](?:[\\p{M}\\p{EMod}\\ufe0f]|\\u200d[^\\s])*';
const TOKEN = new RegExp(`(${LETTER}+|${SIGN}|^)(\\s*)`, 'gu');
const IS_WORD = new RegExp(`^${LETTER}`, 'u');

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

function tokenize(nodes: readonly JsonNode[]): Token[] {
  const tokens: Token[] = [];
  let start = 0;
  for (const [index, node] of [...nodes, undefined].entries()) {
    if (node?.text !== undefined) continue;
    for (const token of tokenizeRun(nodes.slice(start, index))) tokens.push(token);
    if (node) tokens.push({ text: JSON.stringify(node), nodes: [node], gap: [] });
    start = index + 1;
  }
  return tokens;
}

const getText = ({ text }: Token) => text;

const pickChanged = <Value>(base: Value, edited: Value, stored: Value) => (isEqualJson(base, edited) ? stored : edited);

const mergeTokens = (base: Token[], edited: Token[], stored: Token[]) =>
  mergeSequences(base, edited, stored, {
    getIdentity: getText,
    match: (left, right) => matchSequences(left.map(getText), right.map(getText)),
    mergeItem: (before, own, other) =>
      own &&
      other && {
        text: before.text,
        nodes: pickChanged(before.nodes, own.nodes, other.nodes),
        gap: pickChanged(before.gap, own.gap, other.gap),
      },
  });

const toNodes = (tokens: readonly Token[]) =>
  tokens.flatMap(({ text, nodes, gap }, index) => {
    const isStuckToNext = gap.length === 0 && IS_WORD.test(text) && IS_WORD.test(tokens[index + 1]?.text ?? '');
    return [...nodes, ...(isStuckToNext ? [createTextNode(' ', nodes.at(-1)?.marks)] : gap)];
  });

function joinAlikeNodes(nodes: readonly JsonNode[]): JsonNode[] {
  const joined: JsonNode[] = [];
  for (const node of nodes) {
    const last = joined.at(-1);
    const isContinued = last?.text !== undefined && node.text !== undefined && isEqualJson(last.marks, node.marks);
    if (isContinued) joined[joined.length - 1] = { ...last, text: `${last.text}${node.text}` };
    else joined.push(node);
  }
  return joined;
}

/**
 * Where a piece ends depends on the text alone, so that a new word moves no other end. The letters are for a text
 * without stops.
 */
const PIECE_END = /[\p{P}hp0]\s+(?=\S)/gu;

function cutIntoPieces(nodes: readonly JsonNode[]): JsonNode[][] {
  const pieces: JsonNode[][] = [[]];
  for (const node of nodes) {
    const { text = '' } = node;
    let start = 0;
    for (const { 0: match, index } of text.matchAll(PIECE_END)) {
      pieces.at(-1)?.push({ ...node, text: text.slice(start, index + match.length) });
      pieces.push([]);
      start = index + match.length;
    }
    pieces.at(-1)?.push(start > 0 ? { ...node, text: text.slice(start) } : node);
  }
  return pieces;
}

function mergePieces(base: JsonNode[], edited: JsonNode[], stored: JsonNode[]): JsonNode[] {
  if (isEqualJson(base, stored)) return edited;
  if (isEqualJson(base, edited)) return stored;
  return toNodes(mergeTokens(tokenize(base), tokenize(edited), tokenize(stored)));
}

/**
 * The content of one text block, word by word. Where both have changed one word, both of their words stay.
 * A long text is read word by word only between the pieces that all three have in common.
 */
export function mergeInline(base: JsonNode[], edited: JsonNode[], stored: JsonNode[]): JsonNode[] {
  const texts = [base, edited, stored].map(cutIntoPieces);
  const [signs, ...others] = texts.map((pieces) => pieces.map((piece) => JSON.stringify(piece)));
  const [mine, theirs] = others.map((side) => new Map(matchSequences(signs, side)));
  const merged: JsonNode[] = [];
  let starts = [0, 0, 0];

  for (let index = 0; index <= signs.length; index++) {
    const isEnd = index === signs.length;
    const ends = isEnd ? texts.map(({ length }) => length) : [index, mine.get(index) ?? -1, theirs.get(index) ?? -1];
    if (ends.includes(-1)) continue;
    const [before, own, other] = texts.map((pieces, side) => pieces.slice(starts[side], ends[side]).flat());
    for (const node of mergePieces(before, own, other)) merged.push(node);
    for (const node of texts[0][index] ?? []) merged.push(node);
    starts = ends.map((end) => end + 1);
  }
  return joinAlikeNodes(merged);
}

/** A rewritten block is compared with many others. */
const knownWords = new WeakMap<JsonNode, Set<string>>();

function getWords(block: JsonNode): Set<string> {
  const words = knownWords.get(block) ?? new Set(tokenize(block.content ?? []).map(getText));
  knownWords.set(block, words);
  return words;
}

/** Whether the two have at least half of the shorter one's words in common. */
export function isAlike(left: JsonNode, right: JsonNode): boolean {
  const [words, others] = [left, right].map(getWords);
  return [...words].filter((word) => others.has(word)).length * 2 >= Math.min(words.size, others.size);
}
