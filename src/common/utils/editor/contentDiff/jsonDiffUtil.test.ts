import { expect, it } from 'vitest';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { getContentDiff, patchContentWithDiff } from './jsonDiffUtil.ts';

/** Each word is a paragraph whose key is its first letter. */
const doc = (words: string): JsonContent => ({
  type: 'doc',
  content: words
    .split(' ')
    .map((text) => ({ type: 'paragraph', attrs: { key: text[0] }, content: [{ type: 'text', text }] })),
});
const OLD = doc('ash birch cedar');

it.each([
  ['ash beech cedar', ['beech']],
  ['oak ash birch cedar', ['oak']],
  ['cedar ash', []],
])('leads to %j and carries only the new blocks', (words, carried) => {
  const diff = getContentDiff(OLD, doc(words));
  expect(patchContentWithDiff(OLD, diff)).toEqual(doc(words));
  expect(JSON.stringify(diff).match(/(?<="text":")\w+/g) ?? []).toEqual(carried);
});

it('fits only the text that it was made from, in whatever order its fields stand', () => {
  const diff = getContentDiff(OLD, doc('ash'));
  expect(patchContentWithDiff({ content: OLD.content, type: 'doc' }, diff)).toEqual(doc('ash'));
  expect(patchContentWithDiff(doc('alder birch cedar'), diff)).toBeUndefined();
});

it.each(['[[2,2]]', '[[-1,1]]', '[[0,3],[0,3]]', '["oak"]', '[{}]'])('refuses the blocks %s', (blocks) => {
  const diff = { ...getContentDiff(OLD, doc('ash')), blocks: JSON.parse(blocks) };
  expect(patchContentWithDiff(OLD, diff)).toBeUndefined();
});
