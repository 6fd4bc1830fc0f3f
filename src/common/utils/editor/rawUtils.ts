// These functions take block content as it is stored, plain or persistent.
import { clamp, mapKeys } from 'es-toolkit';
import { isRawContent } from '../../documentEditor/getEditorType.ts';
import { createNodeKey } from '../../documentEditor/nodeKeys.ts';
import { createRawBlock, type RawBlock, type RawContent } from '../../documentEditor/rawContent.ts';
import { getEditorJsonText, rawHasText } from '../../documentEditor/richContentQueries.ts';
import { toPlainValue } from '../immutableHelper.ts';

const toRaw = (stored: unknown): RawContent | undefined => {
  const value = toPlainValue(stored);
  return isRawContent(value) ? value : undefined;
};

export function rawGetText(stored: unknown): string {
  if (typeof stored === 'string') return stored;
  const content = toRaw(stored);
  return content && rawHasText(content) ? getEditorJsonText(content) : '';
}

/** Makes one block for each line. Anything but a text comes back as it is. */
export const rawFromText = <Value>(value: Value) =>
  typeof value === 'string'
    ? { blocks: value.split(/\r\n?|\n/).map((line) => createRawBlock(line)), entityMap: {} }
    : value;

export const rawGetInlineLinks = (stored: unknown): unknown[] =>
  Object.values(toRaw(stored)?.entityMap ?? {}).flatMap(({ type, data }) => (type === 'LINK' ? [data.url] : []));

const createFocusedCaret = ({ key }: RawBlock, offset: number) => ({
  anchorKey: key,
  anchorOffset: offset,
  focusKey: key,
  focusOffset: offset,
  isBackward: false,
  hasFocus: true,
});

export function rawGetFocusStartSelection(stored: unknown) {
  const first = toRaw(stored)?.blocks[0];
  return first ? createFocusedCaret(first, 0) : null;
}

/** A selection with the caret at the index in the last block. */
export function rawGetFocusIndexSelection(stored: unknown, index: number) {
  const last = toRaw(stored)?.blocks.at(-1);
  return last ? createFocusedCaret(last, clamp(index, 0, last.text.length)) : null;
}

function joinBlocks(first: RawBlock, second: RawBlock): RawBlock {
  const shift = <Range extends { offset: number }>(range: Range) => ({
    ...range,
    offset: range.offset + first.text.length,
  });
  return {
    ...first,
    text: first.text + second.text,
    inlineStyleRanges: [...first.inlineStyleRanges, ...second.inlineStyleRanges.map(shift)],
    entityRanges: [...first.entityRanges, ...second.entityRanges.map(shift)],
    data: { ...second.data, ...first.data },
  };
}

/** The second text goes on in the last block of the first. Its keys give way where the first has them already. */
export function mergeRawState(first: unknown, second: unknown): RawContent | undefined {
  const [start, end] = [toRaw(first), toRaw(second)];
  const last = start?.blocks.at(-1);
  if (!start || !end || !last || end.blocks.length === 0) return last ? start : end;

  const offset = Math.max(-1, ...Object.keys(start.entityMap).map(Number)) + 1;
  const taken = new Set(start.blocks.map(({ key }) => key));
  const [joined, ...others] = end.blocks.map((block) => ({
    ...block,
    key: taken.has(block.key) ? createNodeKey() : block.key,
    entityRanges: block.entityRanges.map((range) => ({ ...range, key: range.key + offset })),
  }));
  return {
    blocks: [...start.blocks.slice(0, -1), joinBlocks(last, joined), ...others],
    entityMap: { ...start.entityMap, ...mapKeys(end.entityMap, (_entity, key) => String(Number(key) + offset)) },
  };
}
