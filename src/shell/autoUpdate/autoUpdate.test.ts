/*
 * Drives the update logic with a plain event emitter in place of the host's updater, a real app
 * store and fake timers. Each test builds its own set through setUp, emits updater events, and
 * then looks at the status in the store, the calls on the updater or the dispatched actions. The
 * version check is mocked, so a test can choose whether the running version counts as safe.
 */
import { EventEmitter } from 'node:events';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { createAppStore } from '#client/store/createAppStore.ts';
import { validateAppVersionIsSafe } from '#client/utils/versionService.ts';
import { getAutoUpdateState } from '#client/version/electronUpdateSelector.ts';
import { electronStoreRehydrated } from '#common/electron/electronActions.ts';
import type { HostUpdater } from '../host/updater/updaterTypes.ts';
import { AUTOUPDATE_POLL_INTERVAL, initAutoUpdate } from './autoUpdate.ts';
import { autoUpdateMiddleware } from './autoUpdateMiddleware.ts';

// Hoisted above the imports, because the store's modules read both globals while they load.
vi.hoisted(() => Object.assign(globalThis, { qvSession: { sessionId: 's' }, __clientconf: { appVersion: '1.0.0' } }));
vi.mock('#client/utils/versionService.ts');
vi.mock('../mainLogger.ts');

beforeEach(() => {
  // The fake clock has to be in place before setUp, which starts the polling interval.
  vi.useFakeTimers();
  // A falsy answer would open the popup for a required update, so the tests start from a safe
  // version.
  vi.mocked(validateAppVersionIsSafe).mockResolvedValue(true);
});
afterEach(() => void vi.useRealTimers());

function setUp() {
  const updater = Object.assign(new EventEmitter(), {
    check: vi.fn(async () => {}),
    download: vi.fn(async () => {}),
    install: vi.fn(),
  });
  const hostUpdater = updater as unknown as HostUpdater;
  const store = createAppStore([autoUpdateMiddleware(hostUpdater)]);
  // The spy comes before initAutoUpdate, which takes dispatch out of the store once: a later spy
  // would see none of its calls.
  const dispatch = vi.spyOn(store, 'dispatch');
  const controller = initAutoUpdate(store, hostUpdater);

  /** An event, and after a space the version that it names. Returns the status that follows. */
  function hear(text: string) {
    const [event = '', version] = text.split(' ');
    // Listeners run synchronously within emit, so the state read next already reflects the event.
    updater.emit(event, { version });
    return getAutoUpdateState(store.getState());
  }
  return { updater, store, dispatch, controller, hear };
}

it('shows the status through checks, failures and two downloads', () => {
  const { hear, updater } = setUp();
  // The rows build on each other. 2.0.0 starts the first download, and the check and the repeated
  // offer during it change nothing. After the error, 2.0.0 is no newer than what was downloaded,
  // so the status returns to READY without a download; 2.1.0 is newer and starts the second.
  const steps = [
    ['checking-for-update', 'CHECKING'],
    ['update-not-available', null],
    ['update-available 2.0.0', 'DOWNLOADING'],
    ['checking-for-update', 'DOWNLOADING'],
    ['update-available 2.0.0', 'DOWNLOADING'],
    ['update-downloaded 2.0.0', 'READY'],
    ['checking-for-update', 'READY'],
    ['error', 'ERROR'],
    ['update-available 2.0.0', 'READY'],
    ['update-available 2.1.0', 'DOWNLOADING'],
  ] as const;
  expect(steps.map(([event]) => [event, hear(event)])).toEqual(steps);
  expect(updater.download).toHaveBeenCalledTimes(2);
});

it('neither polls nor installs while a download runs', () => {
  const { hear, updater, controller } = setUp();
  // Leaves 2.0.0 downloaded and 2.1.0 on its way, so there is something to install, but not yet.
  for (const event of ['update-available 2.0.0', 'update-downloaded 2.0.0', 'update-available 2.1.0']) hear(event);
  vi.advanceTimersByTime(AUTOUPDATE_POLL_INTERVAL);
  controller.onAppQuit();
  // This one call is the check at the start; the interval has passed without another.
  expect(updater.check).toHaveBeenCalledOnce();
  expect(updater.install).not.toHaveBeenCalled();

  hear('update-downloaded 2.1.0');
  vi.advanceTimersByTime(AUTOUPDATE_POLL_INTERVAL);
  controller.onAppQuit();
  expect(updater.check).toHaveBeenCalledTimes(2);
  expect(updater.install).toHaveBeenCalledOnce();
});

it('reports progress once for each whole per cent', () => {
  const { updater, dispatch } = setUp();
  // These round to 41, 41 and 42, so the second is dropped. The action still carries the unrounded
  // number.
  for (const percent of [41.2, 41.4, 41.6]) updater.emit('download-progress', { percent });
  expect(dispatch.mock.calls).toMatchObject([[{ progress: { percent: 41.2 } }], [{ progress: { percent: 41.6 } }]]);
});

it.each([
  ['requires an update of an unsafe version', false],
  ['requires none of a safe version', true],
])('%s, also at a second release and in a new page', async (_name, isSafe) => {
  vi.mocked(validateAppVersionIsSafe).mockResolvedValue(isSafe);
  const { hear, store } = setUp();
  const isRequired = () => popupOpenSelector(PopupId.ELECTRON_UPDATE_REQUIRED)(store.getState());
  for (const event of ['update-available 2.0.0', 'update-downloaded 2.0.0', 'update-available 2.1.0']) {
    hear(event);
    // Lets the promise of the version check settle before the popup is looked at.
    await vi.advanceTimersByTimeAsync(0);
    expect(isRequired()).toBe(!isSafe);
  }

  store.dispatch(closePopup(''));
  // Stands for a new page: the middleware has to open the popup again if an update was required
  // before.
  store.dispatch(electronStoreRehydrated('device'));
  expect(isRequired()).toBe(!isSafe);
});
