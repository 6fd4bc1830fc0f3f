import { expect, it, vi } from 'vitest';
import { setCurrentUserToken } from '../../auth/authService.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { setCachedReduxState } from './cachedStateStorage.ts';
import { localCacheMiddleware } from './localCacheMiddleware.ts';

vi.mock('./cachedStateStorage.ts', () => ({ localCacheSupported: true, setCachedReduxState: vi.fn() }));

it('keeps what was done in the last moment before the page is hidden, since a phone may end it then', async () => {
  vi.useFakeTimers();
  setCurrentUserToken(`.${btoa(JSON.stringify({ _id: 'ada' }))}.`);
  const store = createAppStore([localCacheMiddleware]);
  store.dispatch(setCurrentUser({ _id: 'ada', flags: { clientLocalCache: true } }));
  store.dispatch(loadTestElements({ id: 'note' }));

  Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true });
  document.dispatchEvent(new Event('visibilitychange'));
  await Promise.resolve();

  expect(setCachedReduxState).toHaveBeenCalledExactlyOnceWith(store.getState());
  vi.useRealTimers();
});
