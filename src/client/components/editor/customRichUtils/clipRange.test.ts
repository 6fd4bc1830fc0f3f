/*
 * Runs each selection through both functions on one shared, immutable content, and checks the text
 * that it holds beside the text that its removal leaves.
 */
import type { ContentState } from 'draft-js';
import { expect, it } from 'vitest';
import type { RawBlock } from '#common/documentEditor/rawContent.ts';
import { clipRange, getSelectedTextContentState } from './clipRange.ts';
import { fromRawContent } from './rawConversion.ts';
import { createSelection } from './selection.ts';

const TYPES = { h: 'header-one', q: 'blockquote', u: 'unstyled' };
const blocks = Object.entries(TYPES).map(([key, type]) => ({ key, type, text: `${key}12` }) as RawBlock);
const content = fromRawContent({ blocks, entityMap: {} });

/** Each block as the first letter of its type, and its text. */
const read = (result: ContentState) =>
  result
    .getBlocksAsArray()
    .map((block) => `${block.getType()[0]}:${block.getText()}`)
    .join(' ');

// From h 0 to q 1 the heading goes whole, while the quote loses one character and keeps its type.
// From q 0 to u 0 the last block is only touched, so it is missing from the clipped text and whole
// in the rest.
it.each([
  ['h', 1, 'h', 2, 'h:1', 'h:h2 b:q12 u:u12'],
  ['q', 0, 'q', 3, 'b:q12', 'h:h12 u:u12'],
  ['h', 0, 'q', 1, 'h:h12 b:q', 'b:12 u:u12'],
  ['q', 0, 'u', 0, 'b:q12', 'h:h12 u:u12'],
  ['h', 3, 'u', 3, 'b:q12 u:u12', 'h:h12'],
  ['h', 0, 'u', 3, 'h:h12 b:q12 u:u12', 'h:'],
])('clips from %s %i to %s %i', (startKey, start, endKey, end, clipped, remaining) => {
  const selection = createSelection({ key: startKey, offset: start }, { key: endKey, offset: end });
  expect([getSelectedTextContentState(content, selection), clipRange(content, selection)].map(read)).toEqual([
    clipped,
    remaining,
  ]);
});
