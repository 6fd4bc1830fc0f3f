import { expect } from 'vitest';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { findEmbed, getEmbedSource } from '#common/links/embeds.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { createPng } from '#server/testing/sampleFiles.ts';
import { it } from '#server/testing/sharedBoard.ts';
import { startTestService } from '#server/testing/testService.ts';
import { readPageMetadata } from './pageMetadata.ts';

it('reads a page in its own encoding, with entities and relative addresses', () => {
  const html = `<meta charset="iso-8859-1"><title>Café &amp;\n th&eacute;&hellip; f&uuml;r&nbsp;&yuml; &#x21;</title><meta content='../a.png?x=1&amp;y=2' property=og:image>`;
  const page = { url: 'https://example.com/b/c/', contentType: 'text/html', data: Buffer.from(html, 'latin1') };
  expect(readPageMetadata(page)).toMatchObject({
    title: 'Café & thé… für ÿ !',
    imageUrl: 'https://example.com/b/a.png?x=1&y=2',
  });
});

it("answers a page's title, with copies of its picture and its icon", async ({ onTestFinished }) => {
  const service = await startTestService();
  onTestFinished(service.close);
  const { storage } = service.stores;
  // Stored files are the only addresses that can be fetched without a network.
  const store = (data: Buffer, contentType: string) =>
    storage.add(data, { filesOrigin: 'http://files.test', name: 'a', contentType });
  const picture = await store(await createPng(60, 30), 'image/png');
  const icon = await store(Buffer.from('000001000000', 'hex'), 'image/vnd.microsoft.icon');
  const html = `<title>Ponds</title><meta property="og:image" content="${picture}"><link rel="icon" href="${icon}">`;

  const response = await fetch(`${service.origin}/media/link`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${(await service.signUp()).token}`, 'Content-Type': 'application/json' },
    body: JSON.stringify({ url: await store(Buffer.from(html), 'text/html') }),
  });
  const { link, image, favicon } = (await response.json()) as ElementContent;
  expect(link).toMatchObject({ title: 'Ponds' });
  expect([image?.regular, favicon].map((url) => storage.find(url)?.contentType)).toEqual([
    'image/webp',
    'image/x-icon',
  ]);
});

it('names a page that cannot be read after its host, as the address writes it', async ({ scene: { ann, origin } }) => {
  const headers = { Authorization: `Bearer ${ann.token}`, 'Content-Type': 'application/json' };
  const body = JSON.stringify({ url: 'https://www.bücher.example/' });
  const response = await fetch(`${origin}/media/link`, { method: 'POST', headers, body });
  expect(await response.json()).toMatchObject({ link: { title: 'bücher.example' } });
});

it.for([
  ['pond.webm', 'video/webm', 'VIDEO'],
  ['rain.mp3', 'audio/mpeg', 'AUDIO'],
])(
  'takes a link to %s for media of that name, without reading it',
  async ([name, contentType, mediaType], { scene: { ann, origin, stores } }) => {
    const url = await stores.storage.add(Buffer.alloc(2e6), { filesOrigin: 'http://files.test', name, contentType });
    const headers = { Authorization: `Bearer ${ann.token}`, 'Content-Type': 'application/json' };
    const response = await fetch(`${origin}/media/link`, { method: 'POST', headers, body: JSON.stringify({ url }) });
    expect(await response.json()).toMatchObject({ link: { title: name }, mediaType, media: { url } });
  },
);

it.for([
  ['example.com/a', 'https://example.com/a'],
  ['example.com:8080', 'https://example.com:8080'],
  ['javascript:alert(1)', undefined],
  ['data:text/html,x', undefined],
])('opens %s as %s', ([text, url]) => {
  expect(toLinkUrl(text)).toBe(url);
});

it.for([
  [findEmbed('https://vimeo.com/123#t=90s')?.media.html, 'https://player.vimeo.com/video/123?autoplay=1#t=90s'],
  [
    findEmbed('https://youtu.be/0a1b2c3d4e5?si=x&t=1m30s')?.media.html,
    'https://www.youtube-nocookie.com/embed/0a1b2c3d4e5?autoplay=1&start=90',
  ],
  [
    findEmbed('https://vimeo.com/123/0a1b2c3d4e?share=copy')?.media.html,
    'https://player.vimeo.com/video/123?autoplay=1&h=0a1b2c3d4e#t=0s',
  ],
  [findEmbed('https://open.spotify.com/intl-de/track/7x')?.media.html, 'https://open.spotify.com/embed/track/7x'],
  [
    findEmbed('https://www.google.co.uk/maps/dir/Kew/Hyde+Park/@51.5,-0.2,13z')?.media.html,
    'https://www.google.com/maps?output=embed&q=51.5,-0.2',
  ],
  ['<iframe src="javascript:alert(1)">', undefined],
  ['<iframe src="https://player.vimeo.com.example.com/video/1">', undefined],
  ['<iframe src="https://www.loom.com/embed/../logout">', undefined],
])('frames %s as %s', ([html, source]) => {
  expect(getEmbedSource(html)).toBe(source);
});
