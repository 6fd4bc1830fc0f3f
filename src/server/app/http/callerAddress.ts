import type { IncomingMessage } from 'node:http';
import { isIP } from 'node:net';
import { isLoopbackHost } from '#common/utils/loopback.ts';
import type { Settings } from '../../settings.ts';

/** An IPv4 address may come in the form that it has within IPv6. */
const toPlainAddress = (address = '') => address.trim().replace(/^::ffff:(?=\d+\.)/i, '');

/**
 * Tells from which address a request or a socket comes. A proxy on this machine adds its caller to the end of the list;
 * whatever stands before that, or comes without a proxy, anybody can make up.
 */
export const createCallerAddressReader =
  ({ url }: Pick<Settings, 'url'>) =>
  ({ headers, socket }: Pick<IncomingMessage, 'headers' | 'socket'>) => {
    const address = toPlainAddress(socket.remoteAddress);
    if (!url || !isLoopbackHost(address)) return address;
    const forwarded = toPlainAddress(headers['x-forwarded-for']?.toString().split(',').at(-1));
    return isIP(forwarded) ? forwarded : address;
  };

export type GetCallerAddress = ReturnType<typeof createCallerAddressReader>;

/**
 * What limits count by: a customer's line has one IPv4 address, but all IPv6 addresses with the same first half, more than
 * could ever be counted.
 */
export const getNetwork = (ip = '') => (ip.includes('.') ? ip : ip.split('::')[0].split(':').slice(0, 4).join(':'));
