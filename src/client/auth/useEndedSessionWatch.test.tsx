import { expect, it, vi } from 'vitest';
import { refreshPage } from '../routing/pageLoad.ts';
import { renderWithStores } from '../testing/renderWithStores.tsx';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { getCurrentUserId } from '../user/currentUserSelector.ts';
import { USER_LOCAL_STORAGE_TOKEN_KEY } from './authConstants.ts';
import { useEndedSessionWatch } from './useEndedSessionWatch.ts';

vi.mock('../routing/pageLoad.ts');

const createToken = (_id: string) => `h.${btoa(JSON.stringify({ _id }))}.s`;

function Watch() {
  useEndedSessionWatch();
  return null;
}

it.each([
  ['ann', 'signs out', null, { userId: 'guest', reloads: 0 }],
  ['ann', 'signs somebody else in', createToken('bob'), { userId: 'ann', reloads: 1 }],
  ['ann', 'signs the same user in again', createToken('ann'), { userId: 'ann', reloads: 0 }],
  ['guest', 'signs in', createToken('ann'), { userId: 'guest', reloads: 1 }],
  ['guest', 'signs out', null, { userId: 'guest', reloads: 0 }],
])('as %s, follows another tab that %s', (ownId, _name, token, expected) => {
  vi.mocked(refreshPage).mockClear();
  const user = ownId === 'guest' ? [] : [setCurrentUser({ _id: ownId })];
  const { store } = renderWithStores(<Watch />, ...user);
  localStorage.clear();
  if (token) localStorage.setItem(USER_LOCAL_STORAGE_TOKEN_KEY, token);
  window.dispatchEvent(new StorageEvent('storage', { key: USER_LOCAL_STORAGE_TOKEN_KEY }));

  const userId = getCurrentUserId(store.getState());
  expect({ userId, reloads: vi.mocked(refreshPage).mock.calls.length }).toEqual(expected);
});
