/*
 * Checks that an address becomes a route only with exactly the given origin and an element id
 * first in its path; the query is kept.
 */
import { expect, it } from 'vitest';
import { getBoardRoute } from './boardLinks.ts';

const BOARD = '1Rz4Ab10AAAAAA';

it.each([
  [`https://host/${BOARD}/plan?p=key`, `/${BOARD}/plan?p=key`],
  ['https://host/site/help', undefined],
  [`https://host.evil.example/${BOARD}`, undefined],
  [`https://host@evil.example/${BOARD}`, undefined],
  [`https://host:8443/${BOARD}`, undefined],
])('opens %s in place as %s', (address, route) => {
  expect(getBoardRoute(address, 'https://host')).toBe(route);
});
