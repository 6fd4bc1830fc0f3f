import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setCurrentUserToken } from '../../auth/authService.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { setCachedReduxState } from './cachedStateStorage.ts';
import { localCacheMiddleware } from './localCacheMiddleware.ts';

vi.mock('./cachedStateStorage.ts', () => ({ localCacheSupported: true, setCachedReduxState: vi.fn() }));
vi.mock('../persistence/utils/persistenceLayerSupport.ts', () => ({ isPersistenceLayerEnabled: () => true }));
const worker = vi.hoisted(() => ({ flush: vi.fn(async () => true) }));
vi.mock('../persistence/worker/persistenceLayerWorkerInstance.ts', () => ({
  getPersistenceLayerWorkerInstance: () => worker,
}));

function start() {
  setCurrentUserToken(`.${btoa(JSON.stringify({ _id: 'ada' }))}.`);
  const store = createAppStore([localCacheMiddleware]);
  store.dispatch(setCurrentUser({ _id: 'ada', flags: { clientLocalCache: true } }));
  return store;
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(setCachedReduxState).mockClear();
});
afterEach(() => void vi.useRealTimers());

it('keeps what was done in the last moment before the page is hidden, since a phone may end it then', async () => {
  const store = start();
  store.dispatch(loadTestElements({ id: 'note' }));

  Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true });
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.advanceTimersByTimeAsync(0);

  expect(setCachedReduxState).toHaveBeenCalledExactlyOnceWith(store.getState());
});

it('keeps the last good state until the device has all elements that the next one names', async () => {
  const store = start();
  worker.flush.mockResolvedValueOnce(false);
  store.dispatch(loadTestElements({ id: 'note' }));
  await vi.advanceTimersByTimeAsync(5000);
  expect(setCachedReduxState).not.toHaveBeenCalled();

  store.dispatch(loadTestElements({ id: 'other' }));
  await vi.advanceTimersByTimeAsync(5000);
  expect(setCachedReduxState).toHaveBeenCalledExactlyOnceWith(store.getState());
});
