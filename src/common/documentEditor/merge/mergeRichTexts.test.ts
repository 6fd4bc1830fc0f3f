/*
 * Puts whole stored values through the merge: texts of blocks, texts of nodes, plain strings and
 * values that cannot be read. `mergeRichTexts` brings the base and both edits into one node form,
 * merges them there, and goes back to blocks when neither edit is made of nodes. Two of the tests
 * therefore try the conversion to and from that form alone, and the others take the full path.
 */
import { expect, it } from 'vitest';
import { rawFromText } from '../../utils/editor/rawUtils.ts';
import { toTiptapContent } from '../conversion/toTiptapContent.ts';
import { getEditorType } from '../getEditorType.ts';
import type { JsonContent } from '../jsonContent.ts';
import { createRawBlock, type RawBlock, type RawContent } from '../rawContent.ts';
import { getEditorJsonText } from '../richContentQueries.ts';
import { mergeRichTexts } from './mergeRichTexts.ts';
import { fromMergeNodes, toMergeNodes } from './rawContentNodes.ts';

const url = (address: string) => ({ type: 'LINK', mutability: 'MUTABLE', data: { url: address } }) as const;

/** Each block's key is its position, unless it says otherwise. */
const toRaw = (blocks: Partial<RawBlock>[], entityMap: RawContent['entityMap'] = {}): RawContent => ({
  blocks: blocks.map((block, index) => ({ ...createRawBlock(), key: `${index}`, ...block })),
  entityMap,
});

it('gives a text of blocks back as it was', () => {
  // The ranges overlap from 2 to 5, and both run across the line break at 3. The way back has to
  // give whole ranges of 5 and 6 characters again, not pieces.
  const styles = [
    { offset: 0, length: 5, style: 'BOLD' },
    { offset: 2, length: 6, style: 'TEXT_HEX-aabbcc' },
  ];
  // Entities 0 and 1 hold equal data but must stay two entries, with ranges from 0 to 1 and from 2
  // to 4. The empty checklist block must keep `checked: false`, which a check for truthy values
  // would drop.
  const text = toRaw(
    [
      { text: 'Oak\nand ash', type: 'code-block', inlineStyleRanges: styles, data: { 'header-title': true } },
      { type: 'checklist', depth: 1, data: { checked: false } },
      { text: 'a b c', entityRanges: [0, 1].map((key) => ({ offset: key * 2, length: key + 1, key })) },
      { text: 'on', entityRanges: [{ offset: 0, length: 2, key: 2 }] },
    ],
    { 0: url('x'), 1: url('x'), 2: url('y') },
  );
  expect(fromMergeNodes(toMergeNodes(text))).toEqual(text);
});

it('lays two edits of a text of blocks over each other, with their styles, types and links', () => {
  const base = toRaw([{ text: 'Plant one tree' }, { text: 'Dig', type: 'checklist' }]);
  const edited = toRaw(
    [{ text: 'Plant one tall tree', inlineStyleRanges: [{ offset: 0, length: 5, style: 'BOLD' }] }, base.blocks[1]],
    {},
  );
  // The link starts at 10, behind "Plant one ". The edit puts the five characters of "tall " in
  // front of it, so the result must have it at 15.
  const stored = toRaw(
    [
      { text: 'Plant one tree here', type: 'header-one', entityRanges: [{ offset: 10, length: 4, key: 0 }] },
      { text: 'Dig', type: 'checklist', data: { checked: true } },
    ],
    { 0: url('oak') },
  );
  expect(mergeRichTexts(base, edited, stored)).toEqual(
    toRaw(
      [
        {
          text: 'Plant one tall tree here',
          type: 'header-one',
          inlineStyleRanges: [{ offset: 0, length: 5, style: 'BOLD' }],
          entityRanges: [{ offset: 15, length: 4, key: 0 }],
        },
        { text: 'Dig', type: 'checklist', data: { checked: true } },
      ],
      { 0: url('oak') },
    ),
  );
});

it('reads a base that no window has written', () => {
  // Neither paragraph has `attrs`, so there is no key to read. A lone hardBreak has to come out as
  // an empty text.
  const base = {
    type: 'doc',
    content: [{ type: 'paragraph' }, { type: 'paragraph', content: [{ type: 'hardBreak' }] }],
  };
  expect(fromMergeNodes(base as JsonContent).blocks.map(({ text }) => text)).toEqual(['', '']);
});

it('gives no two blocks one key', () => {
  // A text of one line gets the key 1. So "one x" has the key that "one y" has in the stored text,
  // though it takes the place of the first "one".
  const [base, edited, stored] = [['one', 'one'], ['one x'], ['one', 'one y']].map((lines) =>
    toRaw(lines.map((text, index) => ({ text, key: lines.length > 1 ? `${index}` : '1' }))),
  );
  const { blocks } = mergeRichTexts(base, edited, stored) as RawContent;
  expect(blocks.map(({ text }) => text)).toEqual(['one x', 'one y']);
  expect(new Set(blocks.map(({ key }) => key)).size).toBe(2);
});

it('gives a text of blocks that two have emptied the same key in every window', () => {
  // `undefined` leaves a gap, so Ash keeps the key 1 from the base. One side has removed Ash and
  // the other Oak, so no block of the base is left.
  const [base, edited, stored] = [['Oak', 'Ash'], ['Oak'], [undefined, 'Ash']].map((lines) =>
    toRaw(lines.flatMap((text, index) => (text ? { text, key: `${index}` } : []))),
  );
  // Two calls stand for two windows. A key drawn at random would differ between them.
  expect(mergeRichTexts(base, edited, stored)).toEqual(mergeRichTexts(base, edited, stored));
});

const asText = (text: string) => text;

// One side made of nodes is enough to get nodes back. The form of the base does not count, as
// `isNodes` looks at the edit and the stored text alone.
it.each([
  ['blocks', 'a plain text', rawFromText, asText, 'RawContent'],
  ['blocks', 'nodes', rawFromText, toTiptapContent, 'JsonContent'],
  ['nodes', 'blocks', toTiptapContent, rawFromText, 'JsonContent'],
  ['nodes', 'a plain text', toTiptapContent, asText, 'JsonContent'],
])('merges an edit in %s with %s', (_own, _other, write, store, format) => {
  const merged = mergeRichTexts(write('one tree'), write('one tall tree'), store('one tree here'));
  expect([getEditorJsonText(merged), getEditorType(merged)]).toEqual(['one tall tree here', format]);
});

// Each value fails another check: blocks that are no array, a text that is a number, a range that
// is null. `toMergeable` then answers undefined.
it.each([
  { blocks: 'one' },
  { blocks: [{ key: 'a', text: 1 }] },
  { blocks: [{ key: 'a', text: 'one', entityRanges: [null] }], entityMap: {} },
])('lets the edit replace %j, which no editor wrote', (stored) => {
  const edited = rawFromText('two');
  // `toBe` asks for the very object that was passed in, not for an equal copy that went through
  // the conversion.
  expect(mergeRichTexts(rawFromText('one'), edited, stored)).toBe(edited);
});
