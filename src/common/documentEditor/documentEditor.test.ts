import { Schema } from '@tiptap/pm/model';
import { fromJS } from 'immutable';
import { expect, it } from 'vitest';
import { findMatchingTextRanges, getMarkRange, isTiptapEditorContentFragmentEmpty } from './documentUtils.ts';
import { doesEditorJsonHaveText, getEditorJsonContentLines, getEditorJsonWordCount } from './richContentQueries.ts';

const node = (type: string, ...content: object[]) => ({ type, ...(content.length > 0 && { content }) });
const text = (characters: string, ...marks: object[]) => ({ type: 'text', text: characters, marks });
const paragraph = (...content: object[]) => node('paragraph', ...content);
const doc = (...content: object[]) => node('doc', ...content);
const blocks = (...texts: string[]) => ({ blocks: texts.map((line) => ({ text: line })) });

it.each([
  ['nothing', null, false, [], 0],
  ['a plain text of blanks', '  ', true, ['  '], 0],
  ['a blank block', blocks('  '), false, ['  '], 0],
  ['blocks', blocks('a\u00a0b', '', 'c'), true, ['a\u00a0b', '', 'c'], 3],
  ['Japanese and Thai', 'お金は PDF。ไปเที่ยว', true, ['お金は PDF。ไปเที่ยว'], 5],
  ['a lone line break', doc(paragraph(node('hardBreak'))), false, ['\n'], 0],
  ['a lone mention', doc(paragraph(node('mention'))), true, [], 0],
  ['nested nodes', doc(paragraph(), node('blockquote', paragraph(text('o'), text('ne')))), true, ['one'], 1],
])('reads %s, plain or persistent', (_name, plain, hasText, lines, words) => {
  for (const value of [plain, fromJS(plain)]) {
    expect(doesEditorJsonHaveText(value)).toBe(hasText);
    expect(getEditorJsonContentLines(value)).toEqual(lines);
    expect(getEditorJsonWordCount(value)).toBe(words);
  }
});

const schema = new Schema({
  nodes: {
    doc: { content: 'block+' },
    paragraph: { group: 'block', content: 'inline*' },
    heading: { group: 'block', content: 'inline*' },
    codeBlock: { group: 'block', content: 'text*' },
    text: { group: 'inline' },
    hardBreak: { group: 'inline', inline: true },
  },
  marks: { link: { attrs: { href: {} } }, bold: {}, code: {} },
});
const parse = (...content: object[]) => schema.nodeFromJSON(doc(...content));
const link = (href: string) => ({ type: 'link', attrs: { href } });
const linkType = schema.markFromJSON(link('')).type;

it('counts only one bare paragraph as an empty editor', () => {
  const documents = [parse(paragraph()), parse(node('heading')), parse(paragraph(node('hardBreak')))];
  expect(documents.map(({ content }) => isTiptapEditorContentFragmentEmpty(content))).toEqual([true, false, false]);
});

it('follows a link across other marks but not into the next link', () => {
  const document = parse(
    paragraph(text('ab', link('1')), text('cd', link('1'), { type: 'bold' }), text('e', link('2'))),
  );
  expect(getMarkRange(document.resolve(4), linkType)).toMatchObject({ from: 1, to: 5 });
  expect(getMarkRange(document.resolve(6), linkType)).toBeNull();
});

it('matches across marks, but not across breaks or under excluded marks', () => {
  const document = parse(
    paragraph(text('a'), text('b', { type: 'bold' }), text('a'), node('hardBreak'), text('b')),
    paragraph(text('ab', link('1'))),
  );
  expect(findMatchingTextRanges(document, /ab/g, [linkType])).toEqual([{ from: 1, to: 3, text: 'ab' }]);
});
