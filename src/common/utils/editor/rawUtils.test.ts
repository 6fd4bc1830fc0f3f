import { expect, it } from 'vitest';
import { convertSimpleStringToTiptapContent } from '../../documentEditor/conversion/convertSimpleString.ts';
import { mergeEditorJson } from '../../documentEditor/mergeEditorJson.ts';
import type { RawBlock, RawContent } from '../../documentEditor/rawContent.ts';
import { getEditorJsonText } from '../../documentEditor/richContentQueries.ts';
import {
  mergeRawState,
  rawFromText,
  rawGetFocusIndexSelection,
  rawGetFocusStartSelection,
  rawGetInlineLinks,
  rawGetText,
} from './rawUtils.ts';

const block = (fields: Partial<RawBlock>): RawBlock => ({
  ...{ key: 'a', text: '', type: 'unstyled', depth: 0, inlineStyleRanges: [], entityRanges: [], data: {} },
  ...fields,
});
const link = (url: string) => ({ type: 'LINK', mutability: 'MUTABLE', data: { url } }) as const;

it('joins two texts in one block, with the links and keys of both', () => {
  const first: RawContent = {
    blocks: [
      block({ key: 'k' }),
      block({ text: 'Hello', type: 'blockquote', entityRanges: [{ offset: 0, length: 5, key: 5 }] }),
    ],
    entityMap: { 2: link('old'), 5: link('first') },
  };
  const second: RawContent = {
    blocks: [
      block({
        text: ' there',
        inlineStyleRanges: [{ offset: 1, length: 5, style: 'BOLD' }],
        entityRanges: [{ offset: 1, length: 5, key: 2 }],
      }),
      block({ key: 'k', text: 'end' }),
    ],
    entityMap: { 2: link('second') },
  };
  const merged = mergeRawState(first, second);

  expect(merged?.blocks.map(({ text }) => text)).toEqual(['', 'Hello there', 'end']);
  expect(new Set(merged?.blocks.map(({ key }) => key)).size).toBe(3);
  const [{ key }] = merged?.blocks[1].entityRanges.slice(1) ?? [];
  expect([merged?.entityMap[key], rawGetInlineLinks(merged)]).toEqual([link('second'), ['old', 'first', 'second']]);
  expect(merged?.blocks[1]).toMatchObject({ type: 'blockquote', inlineStyleRanges: [{ offset: 6, length: 5 }] });
});

it.each([
  ['a', 'a'],
  [{ blocks: [block({ text: 'a' }), block({ text: 'b' })], entityMap: {} }, 'a\nb'],
  [{ blocks: [block({ text: '   ' })], entityMap: {} }, ''],
  [null, ''],
])('reads %j as %j', (stored, text) => {
  expect(rawGetText(stored)).toBe(text);
});

it('puts the caret within the text', () => {
  const content = rawFromText('ab\ncd') as RawContent;
  const [start, end] = content.blocks.map(({ key }) => key);
  expect(rawGetFocusStartSelection(content)).toMatchObject({ anchorKey: start, focusOffset: 0, hasFocus: true });
  expect([-1, 9].map((index) => rawGetFocusIndexSelection(content, index))).toMatchObject([
    { anchorKey: end, focusOffset: 0 },
    { anchorKey: end, focusOffset: 2 },
  ]);
  expect(rawGetFocusIndexSelection(null, 1)).toBeNull();
});

it('appends a text of another kind as nodes', () => {
  const nodes = convertSimpleStringToTiptapContent('abc');
  expect(mergeEditorJson(nodes, 'def')).toMatchObject({ content: [{ content: [{ text: 'abc' }, { text: 'def' }] }] });
  expect(getEditorJsonText(mergeEditorJson(rawFromText('abc'), { ...nodes, content: [{ type: 'paragraph' }] }))).toBe(
    'abc',
  );
  expect([mergeEditorJson('', nodes), mergeEditorJson('a', null)]).toEqual([nodes, 'a']);
});
