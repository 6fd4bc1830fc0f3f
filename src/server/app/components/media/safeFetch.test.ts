/*
 * Tests the address check by itself and the fetching against a small local server. The server
 * redirects to whatever the query names and otherwise answers five bytes, so one helper can play
 * redirects, loops and size limits. Because that server runs on this machine, the helper has to
 * allow its address, while the tests of refused hosts call the functions with their default rule.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, expect, it } from 'vitest';
import { isPublicAddress } from './publicAddresses.ts';
import { type FetchRules, safeFetch, safePost } from './safeFetch.ts';

const site = createServer(({ url = '' }, response) => {
  // The loop path leads back to itself. Any other path redirects where its "to" parameter says, or
  // gives the text when there is none.
  const location = url === '/loop' ? url : new URL(url, 'http://site').searchParams.get('to');
  if (location) response.writeHead(302, { location }).end();
  else response.end('hello');
}).listen(0, '127.0.0.1');
// The port was left to the system, so it can be read only once the server is listening.
await once(site, 'listening');
afterAll(() => void site.close());

const { port } = site.address() as AddressInfo;
const NO_STORAGE = { find: () => undefined, read: async () => Buffer.alloc(0) };

/** The site stands in for a public one. */
const fetchFromSite = (path: string, maxSize = 100, rules: Partial<FetchRules> = {}) =>
  safeFetch(NO_STORAGE, `http://127.0.0.1:${port}${path}`, {
    maxSize,
    // Just this one address is let through, so a redirect to another private address is still
    // refused.
    isAllowedAddress: (ip) => ip === '127.0.0.1',
    ...rules,
  });

it.each([
  ['93.184.216.34', true],
  ['2606:4700::1111', true],
  ['172.31.0.1', false],
  ['169.254.169.254', false],
  ['::1', false],
  ['fd00::1', false],
  ['::ffff:10.0.0.1', false],
  ['64:ff9b::a00:1', false],
  ['2002:a00:1::', false],
])('takes %s for public: %s', (address, isPublic) => {
  expect(isPublicAddress(address)).toBe(isPublic);
});

// The URL parser turns the hexadecimal spelling into the usual dotted one, and the mapped IPv6
// form falls outside the global range.
it.each(['localhost', '0x7f.1', '[::ffff:127.0.0.1]'])('does not reach this machine as %s', async (host) => {
  const url = `http://${host}:${port}`;
  await expect(safeFetch(NO_STORAGE, url, { maxSize: 100 })).rejects.toThrow('cannot be fetched');
  await expect(safePost(url, { headers: {}, body: null })).rejects.toThrow('cannot be fetched');
});

it('follows a redirect', async () => {
  expect(await fetchFromSite('/?to=/end')).toMatchObject({
    url: expect.stringMatching(/end$/),
    data: Buffer.from('hello'),
  });
});

// The first three pass the check at the start and fail at the redirect's target, which shows that
// each hop is checked anew. In the last, five bytes exceed the limit of four.
it.each([
  ['/?to=http://10.0.0.1/', 100, 'cannot be fetched'],
  ['/?to=file:///etc/hosts', 100, 'cannot be fetched'],
  ['/?to=http://name@127.0.0.1/', 100, 'cannot be fetched'],
  ['/loop', 100, 'too often'],
  ['/', 4, 'too large'],
])('refuses %s within %i bytes', async (path, maxSize, message) => {
  await expect(fetchFromSite(path, maxSize)).rejects.toThrow(message);
});

// Both rules meet the same limit of four bytes, which without them would be an error.
it.each([
  ['the beginning of a long page', { isCut: true }, 'hell'],
  ['nothing of a file that is not wanted', { isWanted: () => false }, ''],
])('answers %s', async (_name, rules, text) => {
  expect((await fetchFromSite('/', 4, rules)).data.toString()).toBe(text);
});
