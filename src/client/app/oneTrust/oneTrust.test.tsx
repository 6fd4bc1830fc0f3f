import { act, render, renderHook } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { logger } from '../../logger/logger.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { stateAfter } from '../../testing/stateAfter.ts';
import { OneTrustManager } from './OneTrustManager.tsx';
import { getShowMandatoryCookieBanner, isOneTrustInitialised } from './oneTrustSelectors.ts';
import { kitGlobals } from './oneTrustUtils.ts';
import { useOneTrustLoader } from './useOneTrustLoader.ts';

const config = vi.hoisted(() => ({}));
vi.mock('../../utils/getClientConfig.ts', () => ({ getClientConfig: () => config }));

const oneTrust = { domainScript: 'site', scriptUrl: 'https://consent.example/stub.js' };
const guest: Parameters<typeof useOneTrustLoader>[0] = { isGuest: true };
const mount = () => renderHook(useOneTrustLoader, { initialProps: guest });
const wait = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(config, { oneTrust, disableThirdPartyResources: false });
});

afterEach(() => {
  vi.useRealTimers();
  document.querySelector('script')?.remove();
  delete kitGlobals.OneTrust;
});

it.each([{ disableThirdPartyResources: true }, { oneTrust: { ...oneTrust, domainScript: '' } }])(
  'loads nothing and keeps nobody waiting with %j',
  (settings) => {
    Object.assign(config, settings);
    mount();
    expect(document.scripts).toHaveLength(0);
    expect(isOneTrustInitialised(stateAfter())).toBe(true);
  },
);

it('loads the script once, and hands it a guest who signs in', async () => {
  const { rerender } = mount();
  const syncConsentProfile = vi.fn();
  kitGlobals.OneTrust = { Init() {}, GetDomainData() {}, syncConsentProfile };
  await wait(200);

  rerender({ isGuest: false, userId: 'ann', userOTToken: 'token' });

  expect(syncConsentProfile).toHaveBeenCalledExactlyOnceWith('ann', 'token', false);
  expect(document.scripts).toHaveLength(1);
});

it('holds back what waits for consent, behind a darkened page, until a mandatory banner is answered', async () => {
  const store = createAppStore([]);
  const isSettled = () => isOneTrustInitialised(store.getState()) && !getShowMandatoryCookieBanner(store.getState());
  const settled: boolean[] = [];
  store.subscribe(() => settled.push(isSettled()));
  const isDarkened = () => document.querySelector('.onetrust-banner-dark-filter') !== null;
  let isClosed = false;
  render(
    <Provider store={store}>
      <OneTrustManager />
    </Provider>,
  );

  kitGlobals.OneTrust = {
    Init() {},
    GetDomainData: () => ({ ConsentModel: { Name: 'opt-in' } }),
    IsAlertBoxClosed: () => isClosed,
  };
  await wait(1000);
  expect([isOneTrustInitialised(store.getState()), settled.includes(true), isDarkened()]).toEqual([true, false, true]);

  isClosed = true;
  await wait(1000);
  expect([isSettled(), isDarkened()]).toEqual([true, false]);
});

it('gives up after a minute and reports it', async () => {
  const logError = vi.spyOn(logger, 'error').mockImplementation(() => {});
  const { result } = mount();
  await wait(59_000);
  expect(result.current).toBe('FETCHING');
  await wait(1000);
  expect(result.current).toBe('ERROR');
  expect(logError).toHaveBeenCalledOnce();
});
