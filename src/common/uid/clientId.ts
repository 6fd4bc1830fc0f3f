import { toBase62 } from './base62.ts';
import { padLeft } from './padLeft.ts';
import { CLIENT_OFFSET_MAX, RADIX } from './uidConstants.ts';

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
