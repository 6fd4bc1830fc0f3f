import { isPlainObject } from 'es-toolkit';
import type { RichTextKey } from '../../elements/elementConstants.ts';
import { rawFromText } from '../../utils/editor/rawUtils.ts';
import { memoizeByRecord } from '../../utils/memoize.ts';
import { convertTiptapToDraft } from '../conversion/convertTiptapToDraft.ts';
import { toTiptapContent } from '../conversion/toTiptapContent.ts';
import { isRawContent, isTiptapContent } from '../getEditorType.ts';
import type { JsonContent } from '../jsonContent.ts';
import type { RawContent } from '../rawContent.ts';
import type { MergeOptions } from './mergeLines.ts';
import { isSameText, mergeTexts } from './mergeTexts.ts';
import { fromMergeNodes, toMergeNodes } from './rawContentNodes.ts';

const MAX_DEPTH = 100;

// Stored texts are not checked when they arrive. One that cannot be read cannot be merged either.

const isReadableNode = (node: unknown, depth = 0): boolean =>
  isPlainObject(node) &&
  typeof node.type === 'string' &&
  (node.text === undefined || typeof node.text === 'string') &&
  (node.attrs === undefined || isPlainObject(node.attrs)) &&
  (node.marks === undefined ||
    (Array.isArray(node.marks) && node.marks.every((mark) => isReadableNode(mark, MAX_DEPTH)))) &&
  (node.content === undefined ||
    (depth < MAX_DEPTH &&
      Array.isArray(node.content) &&
      node.content.every((child) => isReadableNode(child, depth + 1))));

const areRanges = (ranges: unknown) =>
  ranges === undefined ||
  (Array.isArray(ranges) && ranges.every((range) => Number.isInteger(range?.offset) && Number.isInteger(range.length)));

const isReadableBlock = (block: unknown) =>
  isPlainObject(block) &&
  typeof block.key === 'string' &&
  typeof block.text === 'string' &&
  (block.data === undefined || isPlainObject(block.data)) &&
  areRanges(block.inlineStyleRanges) &&
  areRanges(block.entityRanges);

const isReadableRawContent = (text: unknown): text is RawContent =>
  isRawContent(text) &&
  Array.isArray(text.blocks) &&
  text.blocks.every(isReadableBlock) &&
  (text.entityMap === undefined || isPlainObject(text.entityMap));

/** An edit leaves most blocks of a long text as they are. */
const isReadableRecord = memoizeByRecord((block) => isReadableNode(block, 1));

export const isReadableJsonContent = (text: unknown): text is JsonContent =>
  isTiptapContent(text) &&
  isReadableNode({ ...text, content: [] }) &&
  Array.isArray(text.content) &&
  text.content.every((block) => isPlainObject(block) && isReadableRecord(block));

/** A stored text of any kind as the merge takes it: as nodes, or as what block content has in their place. */
export function toMergeable(text: unknown, isNodes: boolean, field: RichTextKey): JsonContent | undefined {
  const value = rawFromText(text);
  if (isReadableRawContent(value)) return isNodes ? toTiptapContent(value, field) : toMergeNodes(value);
  if (!isReadableJsonContent(value)) return undefined;
  return isNodes ? value : toMergeNodes(convertTiptapToDraft(value));
}

/**
 * One text with the edits of two that were both made from `base`, which is missing where there was none. Texts of
 * blocks stay blocks, as long as none of the two has become nodes. What cannot be read gives way to `edited`.
 */
export function mergeRichTexts<Text>(
  base: unknown,
  edited: Text,
  stored: unknown,
  field: RichTextKey = 'textContent',
  options?: MergeOptions,
): Text | JsonContent | RawContent {
  const isNodes = isTiptapContent(edited) || isTiptapContent(stored);
  const [before, own, other] = [base, edited, stored].map((text) => toMergeable(text, isNodes, field));
  if (!own || !other || (base && !before)) return edited;
  const merged = mergeTexts(before, own, other, options);
  if (merged === own) return edited;
  return isNodes ? merged : fromMergeNodes(merged);
}

/** Whether the two differ in nothing but the keys of their blocks. */
export const hasSameText = (a: RawContent, b: RawContent) => isSameText(toMergeNodes(a), toMergeNodes(b));
