import { afterEach, expect, it, vi } from 'vitest';
import { DAY, HOUR } from '../utils/timeUtil.ts';
import { ClientIdInstance } from './ClientIdInstance.ts';
import { drawClientId, initOffset } from './clientId.ts';
import { createElementId } from './createElementId.ts';
import { getClientId, isElementId, MINIMUM_ELEMENT_TIMESTAMP } from './idValidator.ts';
import { randomString } from './randomString.ts';
import { TICK_MAX } from './uidConstants.ts';

const MAY_2024 = Date.parse('2024-05-01T12:00:00Z');
const idAt = (time: number, tick = 5) => createElementId('000001', tick, time);

afterEach(() => vi.useRealTimers());

it('writes time, client id and tick in base 62', () => {
  const ids = [5, 61, 62, TICK_MAX].map((tick) => idAt(MAY_2024, tick));
  expect(ids).toEqual(['1S28CY00000105', '1S28CY0000010Z', '1S28CY00000110', '1S28CY00000100']);
});

it.each([
  ['14 characters', '1S28CY00000105', true],
  ['15 characters', '1S28CY000001005', true],
  ['13 characters', '1S28CY0000010', false],
  ['16 characters', '1S28CY0000010005', false],
  ['a time 23 hours ahead', idAt(Date.now() + DAY - HOUR), true],
  ['a time 25 hours ahead', idAt(Date.now() + DAY + HOUR), false],
  ['the earliest time', idAt(MINIMUM_ELEMENT_TIMESTAMP), false],
  ['a leading underscore', '_S28CY00000105', false],
  ['a path in it', '1S28CY/../../x', false],
  ['no text', undefined, false],
])('judges an id with %s', (_name, id, isValid) => {
  expect(isElementId(id)).toBe(isValid);
});

it.each([
  ['moves on to the next client id when its ticks are used up', undefined, ['000001', '000002']],
  ['stays with a client id that the service handed out', '00a7Zk', ['00a7Zk']],
])('makes distinct ids within one second and %s', (_name, assigned, clientIds) => {
  vi.setSystemTime(MAY_2024);
  initOffset(0);
  const instance = new ClientIdInstance();
  if (assigned) instance.assignClientId(assigned);
  const ids = Array.from({ length: TICK_MAX }, () => instance.getElementId());
  expect(new Set(ids).size).toBe(TICK_MAX);
  expect([...new Set(ids.map(getClientId))]).toEqual(clientIds);
});

it('draws each character of a client id, and none of those with which processes begin', () => {
  const clientIds = Array.from({ length: 20_000 }, drawClientId);
  const countAt = (index: number) => new Set(clientIds.map((clientId) => clientId[index])).size;
  expect([0, 1, 2, 3, 4, 5].map(countAt)).toEqual(Array(6).fill(62));
  expect(clientIds.filter((clientId) => /^00|[^0-9a-zA-Z]/.test(clientId))).toEqual([]);
});

it('draws random text of the length asked', () => {
  expect(randomString(16)).toMatch(/^[0-9a-zA-Z]{16}$/);
  expect(randomString(16)).not.toBe(randomString(16));
});
