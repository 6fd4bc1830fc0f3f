// The queries take stored rich text of any kind: a plain text, block content or node content, plain or persistent.
import { once, sumBy } from 'es-toolkit';
import { toPlainValue } from '../utils/immutableHelper.ts';
import { memoizeByRecord } from '../utils/memoize.ts';
import { UNSPACED_CHARACTER } from '../utils/stringUtil.ts';
import { isRawContent, isTiptapContent } from './getEditorType.ts';
import { isTiptapTextBlockNodeType, type JsonNode, JsonNodeType } from './jsonContent.ts';
import type { RawContent } from './rawContent.ts';

/** Depth first, each node before its children. The ancestors come nearest first. */
export function reduceImTiptapContent<Result>(
  node: JsonNode,
  reducer: (result: Result, node: JsonNode, ancestors: readonly JsonNode[]) => Result,
  initial: Result,
  ancestors: readonly JsonNode[] = [],
): Result {
  const own = reducer(initial, node, ancestors);
  if (!node.content) return own;
  const lineage = [node, ...ancestors];
  return node.content.reduce((result, child) => reduceImTiptapContent(child, reducer, result, lineage), own);
}

/** Copes with a broken text: a note is asked for its text before it is deleted, which must always work. */
const hasTiptapText = (node: JsonNode | null): boolean =>
  !!node?.text || node?.type === JsonNodeType.mention || !!node?.content?.some(hasTiptapText);

export const rawHasText = ({ blocks }: RawContent) => blocks.length > 1 || !!blocks[0]?.text.trim();

export function doesEditorJsonHaveText(stored: unknown): boolean {
  const value = toPlainValue(stored);
  if (typeof value === 'string') return value !== '';
  return isTiptapContent(value) ? hasTiptapText(value) : isRawContent(value) && rawHasText(value);
}

export const getTiptapNodeText = (node: JsonNode) => (node.type === JsonNodeType.hardBreak ? '\n' : (node.text ?? ''));

function getTiptapSingleBlockText(block: JsonNode): string {
  let text = getTiptapNodeText(block);
  for (const child of block.content ?? []) text += getTiptapSingleBlockText(child);
  return text;
}

/** Collects in place, since it runs for every note of a board that opens: `flatMap` is several times slower. */
function collectLines(node: JsonNode, lines: string[]) {
  if (isTiptapTextBlockNodeType(node.type)) {
    const line = getTiptapSingleBlockText(node);
    if (line) lines.push(line);
  } else {
    for (const child of node.content ?? []) collectLines(child, lines);
  }
}

/** One line for each text block that is not empty, nested ones included. */
function getTiptapContentLines(node: JsonNode): string[] {
  const lines: string[] = [];
  collectLines(node, lines);
  return lines;
}

const getDraftBlocksText = ({ blocks }: RawContent) => blocks.map(({ text }) => text);

export function getEditorJsonContentLines(stored: unknown): string[] {
  const value = toPlainValue(stored);
  if (typeof value === 'string') return [value];
  if (isRawContent(value)) return getDraftBlocksText(value);
  return isTiptapContent(value) ? getTiptapContentLines(value) : [];
}

export const getEditorJsonText = (stored: unknown) => getEditorJsonContentLines(stored).join('\n');

const UNSPACED = new RegExp(UNSPACED_CHARACTER, 'u');
const getWordSegmenter = once(() => new Intl.Segmenter(undefined, { granularity: 'word' }));

/** The words between two blanks, which is one but in scripts like those of Japan and Thailand. */
function countWordsOfRun(run: string) {
  if (!UNSPACED.test(run)) return 1;
  return Math.max(
    1,
    sumBy([...getWordSegmenter().segment(run)], ({ isWordLike }) => Number(isWordLike)),
  );
}

const countWords = (text: string) => sumBy(text.match(/\S+/g) ?? [], countWordsOfRun);

/** A long text is counted anew after each edit, which leaves most of its blocks as they are. */
const countBlockWords = memoizeByRecord((block: JsonNode) => countWords(getTiptapContentLines(block).join('\n')));

export function getEditorJsonWordCount(stored: unknown) {
  const value = toPlainValue(stored);
  return isTiptapContent(value) ? sumBy(value.content, countBlockWords) : countWords(getEditorJsonText(value));
}
