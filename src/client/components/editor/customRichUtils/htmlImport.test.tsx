/*
 * Checks which blocks, styles and links come out of imported pages and pasted markup.
 */
import { expect, it } from 'vitest';
import { convertHtmlToDraft, rawFromPaste } from './htmlImport.ts';

it('imports a page with one kind of heading, and ends each heading where it ends', () => {
  // The words h1 in the second heading are text and must survive the renaming of tags. The
  // paragraph after it has no style range, which shows that the bold stops with its heading.
  const { blocks } = convertHtmlToDraft('<h1 id="a">Big</h1><h3 class="x">Low h1</h3><p>text</p><h4>Lower</h4>');
  expect(blocks.map(({ type, text, inlineStyleRanges }) => [type, text, inlineStyleRanges.length])).toEqual([
    ['header-two', 'Big', 0],
    ['unstyled', 'Low h1', 1],
    ['unstyled', 'text', 0],
    ['unstyled', 'Lower', 1],
  ]);
});

it('prefers the markup of a paste to its plain text', () => {
  const html = '<p>a <a href="https://b.example/">b</a></p>';
  // Compares only the fields named here, so block keys do not matter. The link covers the b at
  // offset 2.
  expect(rawFromPaste(html, 'plain')).toMatchObject({
    blocks: [{ text: 'a b', entityRanges: [{ offset: 2, length: 1, key: 0 }] }],
    entityMap: { 0: { type: 'LINK', data: { url: 'https://b.example/' } } },
  });
  expect(rawFromPaste('', 'c\nd')).toMatchObject({ blocks: [{ text: 'c' }, { text: 'd' }] });
});
