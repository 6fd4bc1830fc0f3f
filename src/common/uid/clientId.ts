import { toBase62 } from './base62.ts';
import { padLeft } from './padLeft.ts';
import { randomString } from './randomString.ts';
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

/**
 * For a page that opens without the service, which would else hand out the id. The service counts up from the other end
 * of the range, and of two ids that are drawn equal only those of one second would meet.
 */
export const drawClientId = (): string => `Z${randomString(CLIENT_ID_LENGTH - 1)}`;
