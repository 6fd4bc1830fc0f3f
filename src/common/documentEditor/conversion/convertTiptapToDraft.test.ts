import { expect, it } from 'vitest';
import type { JsonContent, JsonMark, JsonNode } from '../jsonContent.ts';
import { convertDraftToTiptap } from './convertDraftToTiptap.ts';
import { convertTiptapToDraft } from './convertTiptapToDraft.ts';
import { getElementDraftToTiptapChanges, getElementTiptapToDraftChanges } from './elementConversionChanges.ts';

const text = (words: string, ...marks: JsonMark[]): JsonNode => ({
  type: 'text',
  text: words,
  ...(marks.length > 0 && { marks }),
});
const node = (type: JsonNode['type'], ...content: JsonNode[]): JsonNode => ({ type, content });
const paragraph = (...content: JsonNode[]): JsonNode => ({ type: 'paragraph', attrs: { textAlign: 'left' }, content });
const doc = (...content: JsonNode[]): JsonContent => ({ type: 'doc', content });
const item = (words: string, ...lists: JsonNode[]) => node('listItem', paragraph(text(words)), ...lists);

it.each<[string, JsonNode]>([
  ['a heading to the right', { type: 'heading', attrs: { level: 2, textAlign: 'right' }, content: [text('a')] }],
  ['small text', node('smallText', text('a'))],
  ['code', node('codeBlock', text('a\n  b'))],
  ['a quote', node('blockquote', paragraph(text('a')), paragraph(text('b')))],
  ['nested lists', node('bulletList', item('a', node('bulletList', item('b'))), item('c'))],
  ['a ticked item', node('taskList', { ...node('taskItem', paragraph(text('a'))), attrs: { checked: true } })],
  ['a line break', paragraph(text('🌳'), { type: 'hardBreak' }, text('b', { type: 'strike' }))],
  ['a highlight', paragraph(text('a', { type: 'highlight', attrs: { color: 'darkgrey' } }))],
  ['a colour', paragraph(text('a', { type: 'textStyle', attrs: { color: 'blue' } }))],
  ['a link', paragraph(text('a'), text('b', { type: 'link', attrs: { href: 'https://trees.example' } }))],
  ['a mention', paragraph(text('@Mira', { type: 'textMention', attrs: { userId: 'mira' } }))],
])('brings %s back from the block format', (_name, block) => {
  expect(convertDraftToTiptap(convertTiptapToDraft(doc(block)))).toMatchObject(doc(block));
});

it('joins the touching ranges of one style', () => {
  const [bold, italic]: JsonMark[] = [{ type: 'bold' }, { type: 'italic' }];
  const { blocks } = convertTiptapToDraft(
    doc(paragraph(text('a', bold), text('b', bold, italic), text('c'), text('d', bold))),
  );
  expect(blocks[0].inlineStyleRanges).toEqual([
    { style: 'BOLD', offset: 0, length: 2 },
    { style: 'BOLD', offset: 3, length: 1 },
    { style: 'ITALIC', offset: 1, length: 1 },
  ]);
});

it('converts only the fields that an element has', () => {
  const caption = doc(paragraph(text('a')));
  const asBlocks = getElementTiptapToDraftChanges({ content: { caption } });
  expect(asBlocks).toEqual({ caption: { blocks: [expect.objectContaining({ text: 'a' })], entityMap: {} } });
  expect(getElementDraftToTiptapChanges({ content: asBlocks })).toEqual({ caption });
});
