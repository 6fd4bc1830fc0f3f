import { toBase62 } from './base62.ts';
import { padLeft } from './padLeft.ts';
import { CLIENT_ID_LENGTH, CLIENT_OFFSET_MAX, RADIX } from './uidConstants.ts';

let currentOffset = 0;

export function initOffset(value: number): void {
  currentOffset = value;
}

function nextOffset(): number {
  currentOffset = (currentOffset + 1) % CLIENT_OFFSET_MAX;
  return currentOffset;
}

export const createClientId = (serverId = 0, workerId = 0): string =>
  toBase62(serverId % RADIX) + toBase62(workerId % RADIX) + padLeft(toBase62(nextOffset()), '0000');

/** Whether every process begins with such client ids, so that anybody may make ids with them. */
export const isSharedClientId = (clientId: string): boolean => clientId.startsWith('00');

/**
 * Nobody can work it out: a client id belongs to whoever stores something under it first. `randomString` would not do, since
 * what else a page has drawn by that can be read on its boards.
 */
export function drawClientId(): string {
  const drawn = crypto.getRandomValues(new Uint32Array(CLIENT_ID_LENGTH));
  const clientId = Array.from(drawn, (number) => toBase62(number % RADIX)).join('');
  return isSharedClientId(clientId) ? drawClientId() : clientId;
}
