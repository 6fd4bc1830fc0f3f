import { beforeEach, expect, it, vi } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { electronAppWake } from '#common/electron/electronActions.ts';
import { delay } from '#common/utils/lib/delay.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { http } from '../../utils/services/http/http.ts';
import { socketConnect } from '../../utils/socket/socketActions.ts';
import { appDidRehydrateFromLocalCache } from '../cache/localCacheActions.ts';
import { appServerReconnectionMiddleware } from './appServerReconnectionMiddleware.ts';
import { appIsRefreshingCurrentBoardSelector } from './appServerReconnectionSelector.ts';

vi.mock('../../utils/services/http/http.ts');

const wake = electronAppWake();
const CATCH_UP = ['ping', 'users/activity', 'elements/boards'];

let requests: string[];

/** Only the ping is answered: whatever follows it fails. */
function start(success: boolean) {
  vi.mocked(http).mockImplementation(async ({ url }) => {
    requests.push(url);
    if (url !== 'ping') throw new Error('Refused');
    return { data: { success } } as never;
  });
  return createAppStore(
    [createThunkMiddleware(), appServerReconnectionMiddleware],
    stateAfter(currentBoardIdSet({ boardId: 'home' })),
  );
}

beforeEach(() => {
  requests = [];
});

it.each<[string, boolean, Action[], string[]]>([
  ['a start from the snapshot', true, [appDidRehydrateFromLocalCache()], CATCH_UP],
  ['waking twice at once', true, [wake, wake], CATCH_UP],
  ['a service that is not well', false, [wake], ['ping']],
  ['a socket that is back before the ping', true, [wake, socketConnect()], ['ping']],
])('asks for no more than it needs after %s', async (_name, success, actions, expected) => {
  const store = start(success);
  for (const action of actions) store.dispatch(action);
  await delay(20);
  expect(requests).toEqual(expected);
});

it('shows the refresh while it runs, and is ready for the next one after it has failed', async () => {
  const store = start(true);
  const shown = new Set<boolean>();
  store.subscribe(() => shown.add(appIsRefreshingCurrentBoardSelector(store.getState())));
  for (let round = 0; round < 2; round++) {
    store.dispatch(wake);
    await delay(20);
  }

  expect(shown).toContain(true);
  expect(appIsRefreshingCurrentBoardSelector(store.getState())).toBe(false);
  expect(requests).toEqual([...CATCH_UP, ...CATCH_UP]);
});
