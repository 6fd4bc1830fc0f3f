/*
 * Checks which address is believed, the socket's or the one in the forwarding header, for each way
 * a request can arrive.
 */
import { expect, it } from 'vitest';
import { createCallerAddressReader } from './callerAddress.ts';

const url = 'https://boards.test';

// Each row holds the service's url, the socket's address, the header and the result. In the first,
// only the last entry of the list counts; "unknown" is no address, so the socket's own remains.
it.each([
  ['behind a proxy on this machine', url, '127.0.0.1', '10.9.9.9, 203.0.113.5', '203.0.113.5'],
  ['behind one that speaks IPv6', url, '::1', '2001:db8::5', '2001:db8::5'],
  ['with an IPv4 address within IPv6', url, '::ffff:127.0.0.1', '::ffff:203.0.113.5', '203.0.113.5'],
  ['without a proxy, on this machine', url, '127.0.0.1', undefined, '127.0.0.1'],
  ['behind a proxy that names nobody', url, '127.0.0.1', '203.0.113.5, unknown', '127.0.0.1'],
  ['from elsewhere, past the proxy', url, '203.0.113.7', '127.0.0.1', '203.0.113.7'],
  ['where no proxy is set up', undefined, '127.0.0.1', '203.0.113.5', '127.0.0.1'],
])('finds the address of a caller %s', (_case, ownUrl, remoteAddress, forwarded, address) => {
  const request = { headers: { 'x-forwarded-for': forwarded }, socket: { remoteAddress } };
  const getCallerAddress = createCallerAddressReader({ url: ownUrl });
  expect(getCallerAddress(request as unknown as Parameters<typeof getCallerAddress>[0])).toBe(address);
});
