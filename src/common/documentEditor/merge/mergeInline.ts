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

function sliceText(nodes: readonly JsonNode[], from: number, to: number): JsonNode[] {
  let offset = 0;
  return nodes.flatMap((node) => {
    const { text = '' } = node;
    const part = text.slice(Math.max(0, from - offset), Math.max(0, to - offset));
    offset += text.length;
    return part ? [{ ...node, text: part }] : [];
  });
}

function tokenizeRun(nodes: readonly JsonNode[]): Token[] {
  const whole = nodes.map(({ text }) => text).join('');
  return [...whole.matchAll(TOKEN)].flatMap(({ 0: { length }, 1: text, index }) => {
    const middle = index + text.length;
    if (!length) return [];
    return [{ text, nodes: sliceText(nodes, index, middle), gap: sliceText(nodes, middle, index + length) }];
  });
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

const getTexts = (tokens: readonly Token[]) => tokens.map(({ text }) => text);

const pickChanged = <Value>(base: Value, edited: Value, stored: Value) => (isEqualJson(base, edited) ? stored : edited);

const mergeTokens = (base: Token[], edited: Token[], stored: Token[]) =>
  mergeSequences(base, edited, stored, {
    match: (left, right) => matchSequences(getTexts(left), getTexts(right)),
    isSame: (a, b) => a.text === b.text,
    mergeItem: (before, own, other) =>
      own &&
      other && {
        text: before.text,
        nodes: pickChanged(before.nodes, own.nodes, other.nodes),
        gap: pickChanged(before.gap, own.gap, other.gap),
      },
  });

function join(tokens: readonly Token[]): JsonNode[] {
  const nodes: JsonNode[] = [];
  function add(node: JsonNode) {
    const last = nodes.at(-1);
    const isContinued = last?.text !== undefined && node.text !== undefined && isEqualJson(last.marks, node.marks);
    if (isContinued) nodes[nodes.length - 1] = { ...last, text: `${last.text}${node.text}` };
    else nodes.push(node);
  }
  for (const [index, { text, nodes: own, gap }] of tokens.entries()) {
    own.forEach(add);
    const isStuckToNext = gap.length === 0 && IS_WORD.test(text) && IS_WORD.test(tokens[index + 1]?.text ?? '');
    (isStuckToNext ? [createTextNode(' ', own.at(-1)?.marks)] : gap).forEach(add);
  }
  return nodes;
}

/** The content of one text block, word by word. Where both have changed one word, both of their words stay. */
export const mergeInline = (base: JsonNode[], edited: JsonNode[], stored: JsonNode[]): JsonNode[] =>
  join(mergeTokens(tokenize(base), tokenize(edited), tokenize(stored)));

export function mergePlainTexts(base: string, edited: string, stored: string): string {
  if (base === stored) return edited;
  if (base === edited) return stored;
  const [before, own, other] = [base, edited, stored].map((text) => (text ? [createTextNode(text)] : []));
  return mergeInline(before, own, other)
    .map(({ text }) => text)
    .join('');
}

/** Whether the two have at least half of the shorter one's words in common. */
export function isAlike(left: JsonNode[], right: JsonNode[]): boolean {
  const [words, others] = [left, right].map((nodes) => getTexts(tokenize(nodes)));
  const known = new Set(others);
  return words.filter((word) => known.has(word)).length * 2 >= Math.min(words.length, others.length);
}
