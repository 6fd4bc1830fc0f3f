/*
 * Tries the caret, removal, style and link helpers on small contents written as lists of blocks.
 * They go in as raw blocks keyed by position, so that places can be given and compared as pairs of
 * numbers, and come out as short descriptions or as the place of the caret. Keys stay with their
 * blocks, so a place after a removal still counts by the numbering from before it.
 */
import { EditorState } from 'draft-js';
import { expect, it } from 'vitest';
import { createRawBlock, type RawBlock, type RawContent } from '#common/documentEditor/rawContent.ts';
import { describeContent } from '../plugins/testing/pluginBench.ts';
import { contentIsOnly } from './blocks.ts';
import { getNextPoint, getPreviousPoint } from './caretSteps.ts';
import { removeSelection } from './clipRange.ts';
import {
  applyInlineStylesThroughoutContent,
  getAllContentInlineStyle,
  getContentInlineStyle,
  removeAllInlineStyle,
} from './contentStyles.ts';
import { getClosestEntityRange, getEntityAndRangeAtPoint } from './entities.ts';
import { fromRawContent, toRawContent } from './rawConversion.ts';
import { createSelection, forceFocus } from './selection.ts';

/**
 * A string stands for a block with that text. An object replaces fields of the fresh block, and
 * could replace its key too.
 */
type Part = string | Partial<RawBlock>;

/** The blocks' keys are their positions. The one entity is a link. */
const toRaw = (parts: Part[]): RawContent => ({
  blocks: parts.map((part, index) => ({
    ...createRawBlock(),
    key: `${index}`,
    ...(typeof part === 'string' ? { text: part } : part),
  })),
  entityMap: { 0: { type: 'LINK', mutability: 'MUTABLE', data: { url: 'x' } } },
});

type Place = [block: number, offset: number];
const toPoint = ([block, offset]: Place) => ({ key: `${block}`, offset });
const toPlace = ({ key, offset }: { key: string; offset: number }): Place => [Number(key), offset];

/**
 * The start must not come after the end, since the selection is made as a forward one. Without an
 * end it is a caret.
 */
function write(parts: Part[], start: Place = [0, 0], end = start) {
  const editorState = EditorState.createWithContent(fromRawContent(toRaw(parts)));
  return forceFocus(editorState, createSelection(toPoint(start), toPoint(end)));
}

const read = (editorState: EditorState) => describeContent(toRawContent(editorState.getCurrentContent()));

/**
 * Reads the anchor alone, which tells the whole place only while the selection is collapsed.
 */
function getCaret(editorState: EditorState): Place {
  const selection = editorState.getSelection();
  return toPlace({ key: selection.getAnchorKey(), offset: selection.getAnchorOffset() });
}

// At either end of the content the point stays at the edge. In the last row the jump passes b and
// the empty block, then the space at 0 of the third, and stops before c at 1. Backwards from 1 it
// finds a at 0.
it.each<[string[], Place, boolean, Place, Place]>([
  [['ab'], [0, 2], false, [0, 2], [0, 1]],
  [['ab'], [0, 0], false, [0, 1], [0, 0]],
  [['a', '', 'b'], [0, 1], false, [1, 0], [0, 0]],
  [['a', '', 'b'], [1, 0], false, [2, 0], [0, 1]],
  [['ab  cd'], [0, 2], true, [0, 4], [0, 1]],
  [['ab', '', ' c'], [0, 1], true, [2, 1], [0, 0]],
])('in %j steps from %j to the next and the previous place (over spaces: %s)', (lines, from, jump, next, previous) => {
  const steps = [getNextPoint, getPreviousPoint].map((step) => toPlace(step(write(lines), toPoint(from), jump)));
  expect(steps).toEqual([next, previous]);
});

it('finds the stretch of a link that is meant', () => {
  const link = (offset: number, length: number) => ({ offset, length, key: 0 });
  // The first link covers 3 to 6, the end of its block, and goes on at 0 in the next, so both
  // stretches count as one range. The one at 6 to 10 has the same entity but stands apart.
  const parts = [
    { text: 'a link', entityRanges: [link(3, 3)] },
    { text: 's and more', entityRanges: [link(0, 2), link(6, 4)] },
  ];
  const editorState = write(parts);
  const whole = { startKey: '0', startOffset: 3, endKey: '1', endOffset: 2 };
  const found = getEntityAndRangeAtPoint(editorState, { key: '1', offset: 1 });
  expect(found?.entityRange).toEqual(whole);

  const caret = (offset: number) => ({ startKey: '1', startOffset: offset, endKey: '1', endOffset: offset });
  const getStart = (offset: number) =>
    getClosestEntityRange(editorState, caret(offset), found?.entityKey ?? '')?.startOffset;
  // A caret at 6 touches the second range. One at 4 touches neither and gets the first, whose
  // start is 3 in the block before.
  expect([6, 4].map(getStart)).toEqual([6, 3]);
});

// The caret goes to the start of what follows the removed blocks, or to the end of the block
// before when nothing follows. A caret in an empty block removes that block, while one inside a
// text removes nothing.
it.each<[Part[], Place, Place, string[], Place]>([
  [
    ['a', 'bc', { type: 'blockquote', text: 'def' }, 'g'],
    [1, 0],
    [2, 2],
    ['a', 'blockquote:f', 'g'],
    [2, 0],
  ],
  [
    ['a', 'bc', 'd'],
    [1, 0],
    [1, 2],
    ['a', 'd'],
    [2, 0],
  ],
  [
    ['a', 'bc', 'd'],
    [2, 0],
    [2, 1],
    ['a', 'bc'],
    [1, 2],
  ],
  [['a', 'bc'], [0, 0], [1, 2], [''], [0, 0]],
  [['a', ''], [1, 0], [1, 0], ['a'], [0, 1]],
  [
    ['ab', 'c'],
    [0, 1],
    [0, 1],
    ['ab', 'c'],
    [0, 1],
  ],
])('removes from %j all between %j and %j', (parts, start, end, expected, caret) => {
  const removed = removeSelection(write(parts, start, end));
  expect([read(removed), getCaret(removed)]).toEqual([expected, caret]);
});

it('tells the styles that any and that all characters have', () => {
  const style = (name: string, length: number) => ({ offset: 0, length, style: name });
  const styled = fromRawContent(toRaw([{ text: 'ab', inlineStyleRanges: [style('BOLD', 2), style('ITALIC', 1)] }]));
  const [plain, empty] = [['a'], ['']].map((lines) => fromRawContent(toRaw(lines)));
  const getStyles = [getAllContentInlineStyle, getContentInlineStyle];
  // Only the first character is italic, so ITALIC is in the union and not in the intersection. A
  // character without styles gives an empty set, but a text without characters gives undefined.
  expect([styled, plain, empty].map((content) => getStyles.map((get) => get(content)?.toArray()))).toEqual([
    [['BOLD', 'ITALIC'], ['BOLD']],
    [[], []],
    [undefined, undefined],
  ]);
});

it('styles a whole text, and takes styles and links out of it, not the blocks’ own', () => {
  const parts = [
    { text: 'ab', entityRanges: [{ offset: 0, length: 1, key: 0 }] },
    { type: 'header-one', text: 'c' },
  ];
  const editorState = write(parts as Part[], [0, 1]);
  const content = applyInlineStylesThroughoutContent(editorState.getCurrentContent(), ['BOLD']);
  const bold = EditorState.push(editorState, content, 'change-inline-style');
  expect(read(bold)).toEqual(['ab | BOLD(ab) | x(a)', 'header-one:c | BOLD(c)']);

  // The push took over the selection of the styling, which is the whole text. The caret is set
  // back to offset 1 first, so that the check can tell whether the removal keeps it.
  const plain = removeAllInlineStyle(forceFocus(bold, editorState.getSelection()));
  expect([read(plain), getCaret(plain)]).toEqual([
    ['ab', 'header-one:c'],
    [0, 1],
  ]);
});

// The test function compares exactly, so the first row passes only if the outer spaces are gone
// before it is asked. A second block, even an empty one, or another block type is enough to fail.
it.each([
  [[' #fff '], true],
  [['#fff', ''], false],
  [[{ type: 'header-one', text: '#fff' }], false],
])('in %j stands nothing but the colour: %s', (parts, expected) => {
  expect(contentIsOnly(fromRawContent(toRaw(parts as Part[])), (text) => text === '#fff')).toBe(expected);
});
