/*
 * Takes files through their whole life over HTTP: an address is signed, the bytes are put to it,
 * the files' origin serves them, and the service adds smaller copies to the elements that show
 * them. The tests share one service and one signed-up owner, so files and spies of an earlier test
 * can still be there for a later one. What the service does in the background has no answer to
 * wait for, so tests poll the element store until the result is there.
 */
import { once } from 'node:events';
import fileSystem from 'node:fs/promises';
import { Agent, type IncomingMessage, request } from 'node:http';
import { syncBuiltinESMExports } from 'node:module';
import { setTimeout as delay } from 'node:timers/promises';
import sharp from 'sharp';
import { afterAll, expect, it, vi } from 'vitest';
import { PRESIGN_ROUTE, type PresignRequest, type PresignResponse } from '#common/api/attachmentsApi.ts';
import type { ElementContent, ElementImage } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { createPng, HUGE_BMP, RED_PDF } from '#server/testing/sampleFiles.ts';
import { startTestService } from '#server/testing/testService.ts';
import type { Publisher } from '../../publisher.ts';
import { createElementStore } from '../elementStore/elementStore.ts';
import { startMediaJobs } from '../media/mediaJobs.ts';

const service = await startTestService();
afterAll(service.close);

const { seed, stores } = service;
const owner = await service.signUp();
const elementId = seed.add('FILE', owner.homeId);

/**
 * The defaults make a request that is granted, for the five bytes of `hello`, and a test changes
 * only the fields it is about.
 */
function presign(fields: Partial<PresignRequest>, token = owner.token) {
  const body = { filename: 'a.txt', contentType: 'text/plain', elementId, fileType: 'FILE', fileSize: 5, ...fields };
  return service.request<PresignResponse>(PRESIGN_ROUTE, { token, body });
}

const put = async (url: string, body: string | Buffer) =>
  (await fetch(url, { method: 'PUT', body: new Uint8Array(Buffer.from(body)), headers: { 'Content-Type': '' } }))
    .status;

const withoutQuery = (url: string) => url.replace(/\?.*/, '');

/**
 * A string has to be ASCII, since its length is announced as the number of bytes.
 */
async function store(filename: string, contentType: string, data: string | Buffer) {
  const { presignedUrl } = (await presign({ filename, contentType, fileSize: data.length })).body;
  expect(await put(presignedUrl, data)).toBe(200);
  return withoutQuery(presignedUrl);
}

const readPicture = async (url = '') => sharp(await (await fetch(url)).arrayBuffer());

/** The content once the service has added to it. */
function complete(elementType: ElementType, content: ElementContent) {
  const id = seed.add(elementType, owner.homeId, { content });
  // `waitUntil` gives back the first truthy value, so this yields the content, but only once the
  // element has a `versionId`.
  return vi.waitUntil(() => stores.elements.get(id)?.meta?.versionId && stores.elements.get(id)?.content, 20_000);
}

it('serves an upload to anybody from another origin, whole or in part', async () => {
  const url = await store('../Plan für Mai?.txt', 'text/plain', 'hello');
  expect(new URL(url).origin).not.toBe(service.origin);
  // The slash, the spaces and the question mark have become `_`, while ü stays. A raw `?` would
  // have begun the query.
  expect(decodeURIComponent(url)).toMatch(/_Plan_für_Mai_\.txt$/);
  expect(await (await fetch(url)).text()).toBe('hello');
  expect(await (await fetch(url, { headers: { Range: 'bytes=1-3' } })).text()).toBe('ell');
  expect((await fetch(url, { method: 'HEAD' })).headers.get('content-length')).toBe('5');
});

it('takes a file once, at its announced size, and only under its own signature', async () => {
  const { presignedUrl } = (await presign({})).body;
  const other = (await presign({})).body.presignedUrl;

  // No ticket at all, then a valid ticket whose file has another id than the path.
  expect(await put(withoutQuery(presignedUrl), 'hello')).toBe(403);
  expect(await put(withoutQuery(presignedUrl) + new URL(other).search, 'hello')).toBe(403);
  // Eleven bytes and then three, where five were announced. Neither try leaves a file behind or
  // uses up the ticket, so the right five bytes are still taken. After that the file exists, and
  // the same ticket gets 409.
  expect(await put(presignedUrl, 'hello there')).toBe(413);
  expect(await put(presignedUrl, 'hel')).toBe(400);
  expect((await fetch(withoutQuery(presignedUrl))).status).toBe(404);
  expect(await put(presignedUrl, 'hello')).toBe(200);
  expect(await put(presignedUrl, 'again')).toBe(409);
});

it('tells a full disk from a refusal, and takes the file once there is room', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { presignedUrl } = (await presign({})).body;
  const full = Object.assign(new Error('no space left on device'), { code: 'ENOSPC' });
  vi.spyOn(fileSystem, 'rename').mockRejectedValueOnce(full);
  // Modules that import `rename` by name see the replacement only after this. It fails once, so
  // the second try reaches the real one with the same ticket.
  syncBuiltinESMExports();
  expect(await put(presignedUrl, 'hello')).toBe(507);
  expect(await put(presignedUrl, 'hello')).toBe(200);
});

it('takes the next file over a connection on which it has refused one midway', async () => {
  // The agent has one socket, so the second upload waits for the connection of the first. If the
  // refused body were left unread there, `hello` would never get its answer.
  const agent = new Agent({ keepAlive: true, maxSockets: 1 });
  const putInTurn = async (body: string) => {
    const { presignedUrl } = (await presign({})).body;
    const sending = request(presignedUrl, { method: 'PUT', agent }).end(body);
    const [answer] = (await once(sending, 'response')) as [IncomingMessage];
    answer.resume();
    return answer.statusCode;
  };
  expect(await putInTurn('x'.repeat(5_000_000))).toBe(413);
  expect(await putInTurn('hello')).toBe(200);
  agent.destroy();
});

it('logs no failure when the line breaks within an upload, and takes the file the next time', async () => {
  // Forgets the failures that the test of the full disk may have logged through the same spy.
  const log = vi.spyOn(console, 'error').mockReset();
  const { presignedUrl } = (await presign({})).body;
  // Five bytes are announced and two are sent. Destroying the request raises an error on this
  // side, too, which would fail the run if nobody listened.
  const sending = request(presignedUrl, { method: 'PUT', headers: { 'Content-Length': 5 } }).on('error', () => {});
  sending.write('he');
  await delay(200);
  sending.destroy();
  // Tries again and again, since the server may not yet have noticed that the first upload is
  // gone.
  await vi.waitUntil(async () => (await put(presignedUrl, 'hello')) === 200);
  expect(log).not.toHaveBeenCalled();
});

it('signs only for who may save the element, and only what the file rules allow', async () => {
  const reader = await service.signUp();
  seed.grant(owner.homeId, reader.userId, 9);
  const avatar = { imageType: 'AVATAR', elementId: 'me' } as const;

  // A grant on the board is not enough here to sign for its element, while a picture of one's own
  // needs none.
  expect((await presign({}, reader.token)).status).toBe(403);
  expect((await presign({ ...avatar, contentType: 'image/png' }, reader.token)).status).toBe(200);
  expect((await presign(avatar, reader.token)).status).toBe(400);
  expect((await presign({ filename: 'setup.exe' })).status).toBe(400);
  expect((await presign({ fileSize: 2e9 })).status).toBe(400);
});

it('waits for an element whose creation is still on its way', async () => {
  const _id = stores.ids.nextElementId();
  // Asked before the element exists. It is added 100 ms later, and the request has to wait for it
  // instead of being refused.
  const answer = presign({ elementId: _id });
  setTimeout(() => seed.add('FILE', owner.homeId, { _id }), 100);
  expect((await answer).status).toBe(200);
});

it('says in which encoding a text is, so that old ones can be read', async () => {
  // In latin1, ö and ß are single bytes that do not form valid UTF-8 here, so `readCharset` falls
  // back to `windows-1252`, which has the same letters in these places.
  const response = await fetch(await store('old.txt', 'text/plain', Buffer.from('Größe', 'latin1')));
  const [, charset] = response.headers.get('content-type')?.split('charset=') ?? [];
  expect(new TextDecoder(charset).decode(await response.arrayBuffer())).toBe('Größe');
});

// The rows follow the branches of `getServingHeaders`. For `page.pdf` the name outweighs the
// declared type. `video/x+xml` is not passive, because the pattern allows no `+`, so it becomes a
// download. An SVG keeps its type but is a download as well.
it.each([
  ['page.html', 'text/html', 'text/plain; charset=utf-8', null],
  ['page.pdf', 'text/html', 'application/pdf', null],
  ['page.xhtml', 'application/xhtml+xml', 'application/octet-stream', 'attachment'],
  ['page.mp4', 'video/x+xml', 'application/octet-stream', 'attachment'],
  ['logo.svg', 'image/svg+xml', 'image/svg+xml', 'attachment'],
  ['song.mp3', 'audio/mpeg', 'audio/mpeg', null],
])('serves %s, declared as %s, as %s', async (name, declared, type, disposition) => {
  const { headers } = await fetch(await store(name, declared, '<script>'));
  expect(Object.fromEntries(headers)).toMatchObject({ 'content-type': type, 'x-content-type-options': 'nosniff' });
  expect(headers.get('content-disposition')).toBe(disposition);
});

it('gives a picture its smaller copies, upright and never enlarged', async () => {
  // Orientation 6 has viewers turn the picture by a quarter, so 500 by 1000 shows as 1000 by 500.
  // The regular copy is 400 wide, while the huge one stays at 1000, the width of the original.
  const sideways = await sharp(await createPng(500, 1000))
    .jpeg()
    .withMetadata({ orientation: 6 })
    .toBuffer();
  const original = await store('photo.jpg', 'image/jpeg', sideways);
  const { image } = await complete('IMAGE', { image: { original } });

  expect(image).toMatchObject({ original, width: 1000, height: 500, thumb: expect.stringMatching(/^data:image/) });
  expect(await (await readPicture(image?.regular)).metadata()).toMatchObject({ width: 400, height: 200 });
  expect(await (await readPicture(image?.huge)).metadata()).toMatchObject({ width: 1000 });
});

it('shows the first page of a PDF', async () => {
  const url = await store('red.pdf', 'application/pdf', RED_PDF);
  const { image, previewReady } = await complete('FILE', { file: { url, type: 'PDF' } });
  const { dominant } = await (await readPicture(image?.regular)).stats();

  expect([previewReady, image?.width, image?.height]).toEqual([true, 1600, 800]);
  // sharp takes the dominant colour from a coarse histogram, so pure red may not be met exactly
  // and a wide gap to blue has to do.
  expect(dominant.r - dominant.b).toBeGreaterThan(200);
});

it('says so when a file or a picture cannot be read', async () => {
  const url = await store('broken.pdf', 'application/pdf', 'nonsense');
  expect(await complete('FILE', { file: { url, type: 'PDF' } })).toHaveProperty('previewError.message');
  expect(await complete('IMAGE', { image: { original: url } })).toHaveProperty('image.hasError', true);
});

/** Its one pixel stands on a screen of 23,000 by 23,000. */
const HUGE_GIF = Buffer.from('R0lGODlh2FnYWYAAAP///wAAACwAAAAAAQABAAACAkQBADs=', 'base64');

/** Each group shows the one before it nine times. */
const groups = Array.from({ length: 9 }, (_, i) => `<s:g id="a${i + 1}">${`<s:use href="#a${i}"/>`.repeat(9)}</s:g>`);
/**
 * Nine levels of nine make 9^9, or 387,420,489 paths, out of less than 2 KB. The tags have a
 * prefix, so a search for `<use` finds none of them.
 */
const REPETITION = `<s:svg xmlns:s="http://www.w3.org/2000/svg"><s:path id="a0"/>${groups.join('')}</s:svg>`;
/**
 * Moves the path and the groups into `defs`, so that only a small rectangle is drawn. The drawing
 * still counts as heavy.
 */
const HIDDEN_REPETITION = REPETITION.replace(
  /(<s:path.*)(?=<.s:svg>)/,
  '<s:defs>$1</s:defs><s:rect width="9" height="9"/>',
);

const asPicture = { headers: { Accept: 'image/avif,image/webp,*/*;q=0.8' } };

it.each([
  ['wall.png', 'image/png', HUGE_BMP, 'IMAGE'],
  ['wall.gif', 'image/gif', HUGE_GIF, 'IMAGE'],
  ['plan.svg', 'image/svg+xml', Buffer.from(`\ufeff${REPETITION}`, 'utf16le'), 'SVG'],
  ['map.svg', 'image/svg+xml', Buffer.from(HIDDEN_REPETITION), 'SVG'],
])('keeps %s, before which windows would stand still, as a file', async (filename, mime, data, type) => {
  const original = await store(filename, mime, data);
  expect((await fetch(original, asPicture)).status).toBe(406);
  const download = await fetch(original);
  expect(download.headers.get('cache-control')).toBe('no-store');
  expect(Buffer.from(await download.arrayBuffer())).toEqual(data);

  const file = { filename, type, mime, size: data.length, url: original };
  expect(await complete('IMAGE', { image: { original } })).toMatchObject({ image: { hasError: true }, file });
});

it('looks at the pictures of earlier versions, too, and gives those another turn that were given up', async () => {
  const heavy = await store('wall.png', 'image/png', HUGE_BMP);
  const good = await store('pond.png', 'image/png', await createPng(30, 10));
  // Clears the verdict on all stored files, also on those from earlier tests, as if nobody had
  // looked at them.
  stores.db.run('UPDATE stored_files SET is_heavy = NULL');
  const [heavyId, goodId] = [heavy, good].map((original) =>
    seed.add('IMAGE', owner.homeId, { content: { image: { original, hasError: true } } }),
  );

  const stop = startMediaJobs({ ...stores, publisher: { publish() {} } as unknown as Publisher });
  await vi.waitUntil(() => stores.elements.get(heavyId)?.content?.file, 20_000);
  await vi.waitUntil(() => stores.elements.get(goodId)?.content?.image?.regular, 20_000);
  await stop();
  expect(stores.elements.get(goodId)?.content?.image).not.toHaveProperty('hasError');

  // Cleared once more, so that now the files server has to judge each file before it answers.
  stores.db.run('UPDATE stored_files SET is_heavy = NULL');
  expect((await fetch(heavy, asPicture)).status).toBe(406);
  expect((await fetch(good, asPicture)).status).toBe(200);
});

it('never puts the copies of an earlier picture beside a later one', async () => {
  const first = await store('first.png', 'image/png', await createPng(2000, 2000));
  const original = await store('second.png', 'image/png', await createPng(30, 10));
  const id = seed.add('IMAGE', owner.homeId, { content: { image: { original: first } } });
  // Lets the work on the large first picture begin before the second takes its place. Copies of
  // the first that were saved without another look would leave a width of 2000.
  await new Promise((resolve) => setTimeout(resolve));
  seed.change(id, { content: { image: { original } } });

  await vi.waitUntil(() => stores.elements.get(id)?.content?.image?.regular, 20_000);
  expect(stores.elements.get(id)?.content?.image).toMatchObject({ original, width: 30 });
});

it('gives a picture that the last run has left without copies its own, whatever holds it', async () => {
  const original = await store('late.png', 'image/png', await createPng(30, 10));
  const id = seed.add('CARD', owner.homeId);
  const card = stores.elements.get(id);
  // The service's own element store would call for the copies at once.
  if (card) createElementStore(stores.db, stores.getTime).save({ ...card, content: { image: { original } } });

  const stop = startMediaJobs({ ...stores, publisher: { publish() {} } as unknown as Publisher });
  await vi.waitUntil(() => stores.elements.get(id)?.content?.image?.regular, 20_000);
  await stop();
});

it('gives a picture to the copies that were made while it was on its way, and to none that come later', async () => {
  const original = await store('slow.png', 'image/png', await createPng(30, 10));
  const add = () => seed.add('IMAGE', owner.homeId, { content: { uploadId: 'slow', title: 'Pond' } });
  const getImage = (id: string) => stores.elements.get(id)?.content?.image;
  // Both wait under the same `uploadId` before the picture is there, so both get it. The copy
  // keeps its own title.
  const [id, copyId] = [add(), add()];

  seed.change(id, { content: { uploadId: 'slow', image: { original } } });
  await vi.waitUntil(() => getImage(copyId)?.regular, 20_000);
  expect(getImage(copyId)).toEqual(getImage(id));
  expect(stores.elements.get(copyId)?.content?.title).toBe('Pond');

  const lateId = add();
  // Saves the first element again with a picture it already had, which must not count as an
  // arrival for the element added just before.
  seed.change(id, { content: { ...stores.elements.get(id)?.content, title: 'Lake' } });
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(getImage(lateId)).toBeUndefined();
});

it('puts nobody else’s picture into an element that waits for its own', async () => {
  const [own, foreign] = await Promise.all(
    ['own.png', 'foreign.png'].map(async (name) => store(name, 'image/png', await createPng(30, 10))),
  );
  const add = (creator: string) =>
    seed.add('IMAGE', owner.homeId, { content: { uploadId: 'late' }, meta: { creator } });
  const [id, foreignId, copyId] = [add(owner.userId), add('eve'), add(owner.userId)];
  const getOriginal = (imageId: string) => stores.elements.get(imageId)?.content?.image?.original;

  seed.change(foreignId, { content: { uploadId: 'late', image: { original: foreign } } });
  await vi.waitUntil(() => stores.elements.get(foreignId)?.content?.image?.regular, 20_000);
  await new Promise((resolve) => setTimeout(resolve, 100));
  // Eve's picture has arrived and stays with her element, though all three share an `uploadId`.
  // The owner's own then reaches both of the owner's elements and leaves hers alone.
  expect([id, copyId].map(getOriginal)).toEqual([undefined, undefined]);

  seed.change(id, { content: { uploadId: 'late', image: { original: own } } });
  await vi.waitUntil(() => getOriginal(copyId), 20_000);
  expect([id, foreignId, copyId].map(getOriginal)).toEqual([own, foreign, own]);
});

function postPicture(data: string | Buffer) {
  const body = new FormData();
  body.append('file', new Blob([new Uint8Array(Buffer.from(data))]));
  body.append('options', JSON.stringify({ imageType: 'BOARD' }));
  // No `Content-Type` is set here, since `fetch` has to add the boundary of the form itself.
  const headers = { Authorization: `Bearer ${owner.token}` };
  return fetch(`${service.origin}/media/image`, { method: 'POST', body, headers });
}

it('makes the record of a picture that is posted to the media routes', async () => {
  const image = (await (await postPicture(await createPng(20, 10))).json()) as ElementImage;
  // A BOARD picture becomes a square and may be enlarged, unlike the copies above: 20 by 10 turns
  // into 144 by 144.
  expect(await (await readPicture(image.regular)).metadata()).toMatchObject({ width: 144, height: 144 });
});

it('passes pictures on, but nothing that could run under the origin of the page', async () => {
  const pass = (url: string) => fetch(`${service.origin}/api/media/safe?${new URLSearchParams({ url })}`);
  const drawing = '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';

  // The type comes from the bytes, not from what was declared: a PNG stored as `text/html` passes
  // as `image/png`, while a drawing stored as a PNG is refused.
  const picture = await pass(await store('a.png', 'text/html', await createPng(2, 2)));
  expect(picture.headers.get('content-type')).toBe('image/png');
  expect((await pass(await store('a.png', 'image/png', drawing))).status).toBe(400);
  expect((await pass(await store('a.gif', 'image/gif', HUGE_GIF))).status).toBe(400);
  expect((await pass(`${service.origin}/api/ping`)).status).toBe(400);
});

it('gives up drawings that take too long, and lets people sign in meanwhile', async () => {
  const filters = '<feTurbulence baseFrequency="1" numOctaves="40"/><feGaussianBlur stdDeviation="80"/>'.repeat(12);
  const size = 'width="4000" height="4000"';
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" ${size}><filter id="a">${filters}</filter><rect ${size} filter="url(#a)"/></svg>`;
  const answers = Array.from({ length: 5 }, () => postPicture(drawing).then(({ status }) => status));
  const signIn = service.request('auth/login', { body: { email: owner.email, password: owner.password } });

  // The race goes to whichever answer is first, though the drawings were sent before the sign-in.
  // A drawing would yield a bare number, which has no `status` to match.
  expect(await Promise.race([...answers, signIn])).toMatchObject({ status: 200 });
  expect(await Promise.race(answers)).toBe(400);
}, 180_000);
