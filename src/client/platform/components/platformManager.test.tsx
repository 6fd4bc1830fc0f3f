import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApplicationType, type PlatformDetails, QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { localStorageFeatureTest } from '../../utils/services/localStorage/localStorage.ts';
import { checkVersionBlockedStatus } from '../../utils/versionService.ts';
import { updatePlatformDetails } from '../platformActions.ts';
import { selectScreenOrientation } from '../platformSelector.ts';
import { platformSingleton } from '../platformSingleton.ts';
import { useLockScreenOrientationPortrait } from '../screenOrientation/useLockScreenOrientationPortrait.ts';
import { getIsSupportedUserAgent } from '../utils/platformBrowserSupportUtils.ts';
import { PlatformManager } from './PlatformManager.tsx';

vi.mock('../../utils/versionService.ts');
const checkVersion = vi.mocked(checkVersionBlockedStatus);

const features = { ...platformSingleton.features, supportsContentEditable: true };
const show = (details: Partial<PlatformDetails> = {}, view = <PlatformManager />) =>
  renderWithStores(view, updatePlatformDetails({ userAgent: 'Chrome', appVersion: '1.0.0', features, ...details }));
const settle = () => act(() => vi.dynamicImportSettled());

beforeEach(() => void checkVersion.mockResolvedValue(false));
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  localStorage.clear();
});

it.each([
  ['Chrome/120.0 Safari/537.36 Edg/120.0', true],
  ['(X11; rv:115.0) Gecko/20100101 Firefox/115.0', true],
  ['Chrome/64.0 Safari/537.36 Edge/18.1', false],
  ['(Trident/7.0; rv:11.0) like iPhone', false],
  ['', false],
])('supports the browser %j: %s', (userAgent, expected) => {
  expect(getIsSupportedUserAgent(userAgent)).toBe(expected);
});

it('warns of a browser that lacks a feature until the user goes on, and never after that', async () => {
  const details = { features: { ...features, supportsWebSockets: false } };
  show(details);
  await settle();
  fireEvent.click(screen.getByText('Continue anyway'));
  expect(screen.queryByRole('alertdialog')).toBeNull();

  cleanup();
  show(details);
  await settle();
  expect(screen.queryByRole('alertdialog')).toBeNull();
});

it('puts missing storage before an unsupported browser, with no way past it', async () => {
  show({ userAgent: 'MSIE', features: { ...features, supportsLocalStorage: false } });
  await settle();
  expect(screen.getByRole('alertdialog').textContent).toContain('enable storage');
  expect(screen.queryByRole('button')).toBeNull();
});

it('shows an embedded board without storage', async () => {
  show({ appType: ApplicationType.iframe, features: { ...features, supportsLocalStorage: false } });
  await settle();
  expect(screen.queryByRole('alertdialog')).toBeNull();
});

it('does not take full storage for missing storage', () => {
  localStorage.setItem('sendBuffer', 'much');
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  expect(localStorageFeatureTest()).toBe(true);
});

it('blocks a version by the answer about it, not by a failure or a late answer about another', async () => {
  const late = Promise.withResolvers<boolean>();
  checkVersion.mockReturnValueOnce(late.promise).mockRejectedValueOnce(new Error('away')).mockResolvedValueOnce(true);
  const { store } = show();
  act(() => void store.dispatch(updatePlatformDetails({ appVersion: '2.0.0' })));
  await act(async () => late.resolve(true));
  await settle();
  expect(screen.queryByText('Update required')).toBeNull();

  await act(async () => store.dispatch(updatePlatformDetails({ appVersion: '3.0.0' })));
  await settle();
  expect(screen.queryByText('Update required')).not.toBeNull();
});

it('follows the screen and the layout mode with orientation and body class', () => {
  const orientation = Object.assign(new EventTarget(), { type: 'landscape-primary' });
  vi.stubGlobal('screen', { orientation });
  const { store } = show();
  orientation.type = 'landscape-secondary';
  act(() => void orientation.dispatchEvent(new Event('change')));
  expect(selectScreenOrientation(store.getState())).toBe('landscape-secondary');

  act(() => void store.dispatch(updatePlatformDetails({ appMode: QuorvineApplicationMode.mobile })));
  expect(selectScreenOrientation(store.getState())).toBe('portrait-primary');
  expect(document.body.className.match(/app-mode-\w+/g)).toEqual(['app-mode-mobile']);
});

it("keeps a native app's screen upright until the last view has let go", () => {
  const plugin = { lock: vi.fn(async () => {}), unlock: vi.fn(async () => {}) };
  vi.stubGlobal('Capacitor', { Plugins: { ScreenOrientation: plugin } });
  function Upright() {
    useLockScreenOrientationPortrait(true);
    return null;
  }
  show({}, <Upright />);
  expect(plugin.lock).not.toHaveBeenCalled();

  const showInApp = () => show({ appType: ApplicationType.iphoneCapacitor }, <Upright />);
  const [first, second] = [showInApp(), showInApp()];
  first.unmount();
  expect(plugin.unlock).not.toHaveBeenCalled();
  second.unmount();
  expect(plugin.unlock).toHaveBeenCalledOnce();
});
