import { isPlainObject, sortBy } from 'es-toolkit';
import { isTiptapContent } from '#common/documentEditor/getEditorType.ts';
import type { JsonContent, JsonNode } from '#common/documentEditor/jsonContent.ts';
import { isEqualJson } from '../../equality.ts';
import { memoizeByRecord } from '../../memoize.ts';

/** Blocks of the old text that stay as they are: the index of the first, and how many. */
type KeptRun = [start: number, count: number];

/** The new text, block by block. It fits only the text whose fingerprint it names, so it cannot be applied twice. */
export type ContentDiff = { base: number; blocks: (KeptRun | JsonNode)[] };

const inKeyOrder = (_key: string, value: unknown) =>
  isPlainObject(value) ? Object.fromEntries(sortBy(Object.entries(value), [([key]) => key])) : value;

const write = (value: unknown) => JSON.stringify(value, inKeyOrder);
const writeRecord = memoizeByRecord(write);
/** The text of a block is remembered: an edit leaves most blocks of a long text as they are. */
const writeBlock = (block: unknown) => (isPlainObject(block) ? writeRecord(block) : write(block));

/** The hash is FNV-1a. */
function addToHash(hash: number, text: string) {
  let sum = hash;
  for (let index = 0; index < text.length; index++) sum = Math.imul(sum ^ text.charCodeAt(index), 0x01000193);
  return sum;
}

/** The hash of the whole text, written out in the order of its keys. */
const getFingerprint = memoizeByRecord((text: JsonContent) => {
  const frame = write({ ...text, content: [] });
  const start = frame.indexOf('"content":[') + '"content":['.length;
  let hash = addToHash(0x811c9dc5, frame.slice(0, start));
  for (const [index, block] of text.content.entries())
    hash = addToHash(addToHash(hash, index > 0 ? ',' : ''), writeBlock(block));
  return addToHash(hash, frame.slice(start));
});

const getBlockKey = (block: JsonNode, index: number) => block.attrs?.key ?? `index: ${index}`;

export function createContentDiff(left: JsonContent, right: JsonContent): ContentDiff {
  const oldIndexes = new Map(left.content.map((block, index) => [getBlockKey(block, index), index]));
  const blocks: ContentDiff['blocks'] = [];

  for (const [index, block] of right.content.entries()) {
    const oldIndex = oldIndexes.get(getBlockKey(block, index));
    const last = blocks.at(-1);
    if (oldIndex === undefined || !isEqualJson(left.content[oldIndex], block)) blocks.push(block);
    else if (Array.isArray(last) && last[0] + last[1] === oldIndex) last[1]++;
    else blocks.push([oldIndex, 1]);
  }
  return { base: getFingerprint(left), blocks };
}

/** The difference between two texts. Nothing when they are equal. */
export const getContentDiff = (left: JsonContent, right: JsonContent) =>
  isEqualJson(left, right) ? undefined : createContentDiff(left, right);

const isKeptRun = (entry: unknown): entry is KeptRun =>
  Array.isArray(entry) && entry.length === 2 && entry.every((number) => Number.isInteger(number) && number >= 0);

const isBlock = (entry: unknown): entry is JsonNode => isPlainObject(entry) && typeof entry.type === 'string';

/** The text after the difference. Nothing when that is malformed, or was made from another text. */
export function patchContentWithDiff(content: unknown, delta: unknown): JsonContent | undefined {
  if (!isTiptapContent(content) || !Array.isArray(content.content)) return undefined;
  if (!isPlainObject(delta) || !Array.isArray(delta.blocks)) return undefined;
  if (delta.base !== getFingerprint(content)) return undefined;

  const blocks: JsonNode[] = [];
  // Kept blocks are counted: a few bytes must not be able to multiply the text.
  let unclaimed = content.content.length;
  for (const entry of delta.blocks as unknown[]) {
    if (isBlock(entry)) {
      blocks.push(entry);
      continue;
    }
    if (!isKeptRun(entry)) return undefined;
    const [start, count] = entry;
    unclaimed -= count;
    if (unclaimed < 0 || start + count > content.content.length) return undefined;
    blocks.push(...content.content.slice(start, start + count));
  }
  return { ...content, content: blocks };
}
