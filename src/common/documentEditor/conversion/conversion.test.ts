import { expect, it, vi } from 'vitest';
import type { JsonNode } from '../jsonContent.ts';
import { appendPlainText, toggleTaskItem } from '../jsonContentEdits.ts';
import type { RawBlock, RawContent } from '../rawContent.ts';
import { getEditorJsonText } from '../richContentQueries.ts';
import { convertMarkdownToTiptapContent } from './convertMarkdown.ts';
import { toTiptapContent } from './toTiptapContent.ts';

const block = (text: string, type: RawBlock['type'] = 'unstyled', more: Partial<RawBlock> = {}): RawBlock => ({
  ...{ key: 'k', text, type, depth: 0, inlineStyleRanges: [], entityRanges: [], data: {} },
  ...more,
});
const raw = (...blocks: RawBlock[]): RawContent => ({ blocks, entityMap: {} });
const check = (text: string, depth: number, checked = false) => block(text, 'checklist', { depth, data: { checked } });
const style = (name: string, offset: number, length: number) => ({ style: name, offset, length });

/** Paragraphs are left out, marks follow their text after a colon, and a ticked item has a "!". */
function outline({ type, text, marks = [], attrs, content = [] }: JsonNode): string {
  if (text) return [text, ...marks.map((mark) => mark.attrs?.color ?? mark.type)].join(':');
  const inner = content.map(outline).join(' ');
  return type === 'doc' || type === 'paragraph' ? inner : `${type}${attrs?.checked ? '!' : ''}(${inner})`;
}

it.each<[string, unknown, string]>([
  ['a plain text, never as markup', 'List<T>  a\nb', 'List<T>  a hardBreak() b'],
  ['code lines as one block', raw(block('a', 'code-block'), block('b', 'code-block')), 'codeBlock(a \n b)'],
  [
    'nested checklists',
    raw(check('a', 0, true), check('b', 1), check('c', 3)),
    'taskList(taskItem!(a taskList(taskItem(b taskList(taskItem(c))))))',
  ],
  [
    'a list that begins indented',
    raw(check('a', 1), check('b', 1), check('c', 0)),
    'taskList(taskItem(a) taskItem(b) taskItem(c))',
  ],
  [
    'a numbered list in a bulleted one',
    raw(
      block('a', 'unordered-list-item'),
      block('b', 'ordered-list-item', { depth: 1 }),
      block('c', 'ordered-list-item'),
    ),
    'bulletList(listItem(a orderedList(listItem(b)))) orderedList(listItem(c))',
  ],
  [
    'overlapping styles',
    raw(
      block('abc', 'header-one', {
        inlineStyleRanges: [
          style('BOLD', 0, 2),
          style('TEXT-red', 1, 2),
          style('BG-dark-grey', 2, 9),
          style('constructor', 0, 1),
        ],
      }),
    ),
    'heading(a:bold b:bold:red c:darkgrey)',
  ],
  [
    'links, and mentions without their styles',
    {
      blocks: [
        block('ab', 'unstyled', {
          inlineStyleRanges: [style('BOLD', 0, 2)],
          entityRanges: [0, 1].map((key) => ({ key, offset: key, length: 1 })),
        }),
      ],
      entityMap: {
        0: { type: 'LINK', data: { url: 'https://a.example' } },
        1: { type: 'mention', data: { mention: { id: 'u' } } },
      },
    },
    'a:bold:link b:textMention',
  ],
])('converts %s', (_name, stored, expected) => {
  expect(outline(toTiptapContent(stored))).toBe(expected);
});

it.each([null, '', 7, { type: 'doc', content: [] }, raw()])('opens %j as one empty paragraph', (stored) => {
  expect(toTiptapContent(stored).content).toEqual([{ type: 'paragraph' }]);
});

it('folds a caption into one paragraph', () => {
  const caption = raw(
    block('a', 'header-one'),
    block(''),
    block('b', 'unstyled', { inlineStyleRanges: [style('BOLD', 0, 1)] }),
  );
  expect(outline(toTiptapContent(caption, 'caption'))).toBe('a hardBreak() hardBreak() b:bold');
});

it('still shows the words of content that cannot be converted, and keeps them out of the log', () => {
  const logError = vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(outline(toTiptapContent({ blocks: [{ text: 'secret', inlineStyleRanges: null }] }))).toBe('secret');
  expect(logError).toHaveBeenCalledOnce();
  expect(String(logError.mock.calls)).not.toContain('secret');
  logError.mockRestore();
});

it('ticks a nested item and appends text without an editor', () => {
  const list = toTiptapContent(raw(check('a', 0), check('b', 1), check('c', 0)));
  expect(outline(appendPlainText(toggleTaskItem(list, 1), 'd'))).toBe(
    'taskList(taskItem(a taskList(taskItem!(b))) taskItem(c)) d',
  );
});

it.each([
  ['# A\n\nb **c `d`** e', 'heading(A) b  c :bold d:bold:code  e'],
  ['- a\n  - b\n    more\n- c', 'bulletList(listItem(a bulletList(listItem(b hardBreak() more))) listItem(c))'],
  ['- [x] a\n- [ ] b_c_d', 'taskList(taskItem!(a) taskItem(b_c_d))'],
  ['1. *a* \\*b\\*\n2) [c](https://c.example "C")', 'orderedList(listItem(a:italic  *b*) listItem(c:link))'],
  ['```js\n# x\n\n  **y**\n```\n> z', 'codeBlock(# x\n\n  **y**) blockquote(z)'],
  [
    '- ***a*** **b *c*** **d\n- [e](https://e.example/E_(f))',
    'bulletList(listItem(a:bold:italic   b :bold c:bold:italic  **d) listItem(e:link))',
  ],
  ['| a | **b** |\n|:--|---|\n| 1 \\| 2 | |\n\n---\n\nc', 'a:bold \t b:bold 1 | 2\t c'],
  ['- ```a b```\n- c\n````d e\nf\n````\ng', 'bulletList(listItem(a b:code) listItem(c)) codeBlock(d e\nf) g'],
  ['see [a](<https://a.example>) ![Image](<https://b.example>)', 'see  a:link   Image:link'],
  ['| a |\n|---|\n| b<br>c |', 'a:bold b c'],
  ['  - a\n  - b', 'bulletList(listItem(a) listItem(b))'],
  ['1. a\n\n2. b\n24. c', 'orderedList(listItem(a) listItem(b)) orderedList(listItem(c))'],
  ['1. a\n2. b\n\n1. c\n2. d', 'orderedList(listItem(a) listItem(b)) orderedList(listItem(c) listItem(d))'],
  ['```a b```', undefined],
  ['a | b\n| c |', undefined],
  ['# a comment\nrm *.tmp *.bak', undefined],
  ['- said she', undefined],
  ['a_b_c and **d**', undefined],
])('reads the markdown %j', (text, expected) => {
  const content = convertMarkdownToTiptapContent(text);
  expect(content && outline(content)).toBe(expected);
});

it.each([
  ['**a** ', 'a '],
  ['**a ', '**a '],
  ['*', '*'],
  ['[a](b:c ', '[a](b:c '],
])('reads a line of twenty thousand times %j', (written, text) => {
  const content = convertMarkdownToTiptapContent(`- b\n- ${written.repeat(20_000)}`);
  expect(getEditorJsonText(content) === `b\n${text.repeat(20_000).trim()}`).toBe(true);
});
