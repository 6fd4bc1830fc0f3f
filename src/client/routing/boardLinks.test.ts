import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createAppStore } from '../store/createAppStore.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { stateAfter } from '../testing/stateAfter.ts';
import { associatePermissionIdToBoard } from '../utils/permissions/permissionsActions.ts';
import { openLink } from './navigationActions.ts';
import { push } from './routingActions.ts';

const BOARD = '1Rz4Ab10AAAAAA';

beforeEach(() => {
  vi.stubGlobal('__clientconf', { urlBase: 'https://host', web: { alternateHosts: ['other.host'] } });
  vi.stubGlobal('window', { open: vi.fn() });
});
afterEach(() => vi.unstubAllGlobals());

function open(...link: Parameters<typeof openLink>) {
  const routed: unknown[] = [];
  const recorder = () => () => (action: unknown) => routed.push(action);
  const state = stateAfter(associatePermissionIdToBoard({ boardId: BOARD, permissionId: 'key' }));
  createAppStore([createThunkMiddleware(), recorder], state).dispatch(openLink(...link));
  return { routed, opened: vi.mocked(window.open).mock.calls.map(([url]) => url) };
}

it.each([
  [`https://host/${BOARD}/plan?p=key`, `/${BOARD}/plan?p=key`],
  [`https://other.host/${BOARD}#top`, `/${BOARD}#top`],
])('opens the board at %s in this window', (address, route) => {
  expect(open(address)).toEqual({ routed: [push(route, {})], opened: [] });
});

it.each([
  'https://host/site/help',
  `https://host.evil.example/${BOARD}`,
  `https://host@evil.example/${BOARD}`,
  `https://host:8443/${BOARD}`,
])('opens %s in a new window', (address) => {
  expect(open(address)).toEqual({ routed: [], opened: [address] });
});

it('opens a board in a new window on request, through the link by which it is open to the reader', () => {
  const address = `https://host/${BOARD}`;
  expect(open(address, { newTab: true })).toEqual({ routed: [], opened: [`${address}?p=key`] });
});
