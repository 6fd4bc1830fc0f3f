import { expect } from 'vitest';
import { findEmbed, getEmbedSource } from '#common/links/embeds.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { it } from '../../../testing/sharedBoard.ts';
import { readPageMetadata } from './pageMetadata.ts';

it('reads a page in its own encoding, with entities and relative addresses', () => {
  const html = `<meta charset="iso-8859-1"><title>Café &amp;\n tea &#x21;</title><meta content='../a.png?x=1&amp;y=2' property=og:image>`;
  const page = { url: 'https://example.com/b/c/', contentType: 'text/html', data: Buffer.from(html, 'latin1') };
  expect(readPageMetadata(page)).toMatchObject({
    title: 'Café & tea !',
    imageUrl: 'https://example.com/b/a.png?x=1&y=2',
  });
});

it.for([
  ['example.com/a', 'https://example.com/a'],
  ['example.com:8080', 'https://example.com:8080'],
  ['javascript:alert(1)', undefined],
  ['data:text/html,x', undefined],
])('opens %s as %s', ([text, url]) => {
  expect(toLinkUrl(text)).toBe(url);
});

it.for([
  [findEmbed('https://vimeo.com/123')?.media.html, 'https://player.vimeo.com/video/123?autoplay=1'],
  ['<iframe src="javascript:alert(1)">', undefined],
  ['<iframe src="https://player.vimeo.com.example.com/video/1">', undefined],
  ['<iframe src="https://www.loom.com/embed/../logout">', undefined],
])('frames %s as %s', ([html, source]) => {
  expect(getEmbedSource(html)).toBe(source);
});
