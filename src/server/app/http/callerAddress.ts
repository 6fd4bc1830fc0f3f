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
 * could ever be counted. The last byte of that half tells the lines of one home apart, and stands by itself.
 */
export function getNetwork(ip = '') {
  if (!ip.includes(':')) return ip;
  const [start, end = []] = ip.split('::').map((part) => part.split(':'));
  const gap = Array(Math.max(0, 8 - start.length - end.length)).fill('0');
  const [first, second, third, fourth] = [...start, ...gap, ...end].map((group) => Number.parseInt(group, 16) || 0);
  return `${[first, second, third, fourth >> 8].map((part) => part.toString(16)).join(':')}|${fourth & 0xff}`;
}

/** The home of the line with which a key ends. */
export const getHome = (key: string) => key.match(/^(.*)\|\d+$/)?.[1];
