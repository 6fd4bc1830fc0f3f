import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { HOUR, MINUTE } from '#common/utils/timeUtil.ts';
import { kitGlobals } from '../app/oneTrust/oneTrustUtils.ts';
import { createAppStore } from '../store/createAppStore.ts';
import { stateAfter } from '../testing/stateAfter.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { analyticsEvent, runAnalyticsTask, sendFeatureEvent, withAnalytics } from './analyticsGateway.ts';
import { analyticsMiddleware } from './analyticsMiddleware.ts';
import { manuallyReportError } from './errorReporting.ts';
import { endOperation, startOperation } from './timing/analyticsTimingService.ts';
import { getUtmData, getUtmDataFromHref } from './utmClientUtils.ts';

const config = vi.hoisted(() => ({
  analytics: { enabled: true, appId: 'chat' },
  rollbar: { enabled: true },
  marketingUrl: 'https://quorvine.example/site',
}));
vi.mock('../utils/getClientConfig.ts', () => ({ getClientConfig: () => config }));

const USER_ID = '0000000f0000000000000001';

/** All that reaches an outside service, as "client.operation" and the arguments. */
let calls: unknown[][];

const spyOn = (name: string) =>
  new Proxy((...args: unknown[]) => calls.push([`${name}.${args[0]}`, ...args.slice(1)]), {
    get:
      (_target, operation: string) =>
      (...args: unknown[]) =>
        calls.push([`${name}.${operation}`, ...args]),
  });

/** Waits for all queued tasks, and for those that they have queued. */
const settled = () => new Promise<void>((resolve) => runAnalyticsTask(() => runAnalyticsTask(() => resolve())));

const sent = (name: string) => calls.filter(([called]) => called === name).map(([, first]) => first);

function setConsent(groups: string | undefined) {
  kitGlobals.OnetrustActiveGroups = groups;
}

/** The store's state stands still: only the middleware sees the actions. */
function createStore() {
  const state = stateAfter(setCurrentUser({ _id: USER_ID, email: 'ada@example.com' }));
  const { dispatch, getState } = createAppStore([], state);
  const handle = analyticsMiddleware({ dispatch, getState })(() => undefined);
  async function send(...actions: (AppAction & Record<string, unknown>)[]) {
    for (const action of actions) handle(action);
    await settled();
  }
  return send;
}

async function startedStore() {
  const send = createStore();
  await send({ type: 'ANY' });
  calls = [];
  return send;
}

beforeEach(() => {
  calls = [];
  for (const name of ['amplitude', 'Intercom', 'newrelic', 'Rollbar']) vi.stubGlobal(name, spyOn(name));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  config.analytics.enabled = true;
  config.rollbar.enabled = true;
  setConsent('C0001,C0002');
});

afterEach(async () => {
  runAnalyticsTask(({ session }) => session.stop());
  await settled();
  localStorage.clear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

describe('consent', () => {
  async function useEverything() {
    await createStore()({ type: 'ANY' }, { type: 'ELEMENT_UPDATE' });
    sendFeatureEvent('Checklist', 'CHECKLIST');
    analyticsEvent('used-search');
    manuallyReportError({ errorMessage: 'Failed' });
    startOperation('boardNavigation');
    endOperation('boardNavigation');
    await settled();
    return [...new Set(calls.map(([name]) => String(name).split('.')[0]))].sort();
  }

  it.each([
    ['C0001,C0002', ['Intercom', 'Rollbar', 'amplitude', 'newrelic']],
    ['C0001,C0003', []],
    [undefined, []],
  ])('with the cookie groups %s reaches %j', async (groups, reached) => {
    setConsent(groups);
    expect(await useEverything()).toEqual(reached);
  });

  it('does not stand in for the configuration', async () => {
    config.analytics.enabled = false;
    config.rollbar.enabled = false;
    vi.stubGlobal('newrelic', undefined);
    expect(await useEverything()).toEqual([]);
  });

  it('names the user when it comes late, without what went before, and forgets them when it goes', async () => {
    setConsent(undefined);
    const send = createStore();
    await send({ type: 'ELEMENT_UPDATE' });
    setConsent('C0002');
    await send({ type: 'ANY' });
    expect(sent('Intercom.boot')).toMatchObject([{ app_id: 'chat', user_id: USER_ID, created_at: 15 }]);
    expect(sent('amplitude.logEvent')).toEqual([]);

    setConsent('');
    await send({ type: 'ANY' }, { type: 'ELEMENT_UPDATE' });
    expect(sent('amplitude.setUserId')).toEqual([USER_ID, null]);
    expect(sent('Intercom.shutdown')).toHaveLength(1);
    expect(sent('Rollbar.configure').at(-1)).toEqual({ payload: { person: { id: null } } });
    expect(sent('newrelic.setUserId').at(-1)).toBe('guest');
    expect(sent('amplitude.logEvent')).toEqual([]);
  });
});

describe('events', () => {
  const creation = { type: 'ELEMENT_CREATE', elementType: 'CARD', creationSource: 'DOUBLE_CLICK', content: 'SECRET' };

  it("counts this user's creations, also in a batch, and sends none of their content", async () => {
    const send = await startedStore();
    await send({ ...creation, remote: true }, createBatchAction({ actions: [creation] }));

    expect(sent('Intercom.trackEvent')).toEqual(['created-card', 'created-card-doubleclick']);
    expect(sent('amplitude.logEvent')).toEqual(['Created element']);
    expect(JSON.stringify(calls)).not.toContain('SECRET');
  });

  it('sends an edit, or a change of board after the start, once in four hours', async () => {
    const send = await startedStore();
    const work = () => send({ type: 'ELEMENT_UPDATE' }, { type: 'USER_NAVIGATE' });

    for (let step = 0; step < 5; step++) {
      await work();
      vi.advanceTimersByTime(30 * MINUTE);
    }
    expect(sent('amplitude.logEvent')).toEqual(['Edited element']);

    vi.advanceTimersByTime(2 * HOUR);
    await work();
    expect(sent('amplitude.logEvent')).toEqual(['Edited element', 'Edited element', 'Opened board']);
  });

  it('sets no limit to the edits of a batch', async () => {
    const send = await startedStore();
    const batch = createBatchAction({ actions: [{ type: 'ELEMENT_UPDATE' }] });
    await send(batch, batch);
    expect(sent('amplitude.logEvent')).toEqual(['Edited element', 'Edited element']);
  });

  it('sends nothing that was waiting once the user has signed out', async () => {
    const send = await startedStore();
    await send({ type: 'ELEMENT_UPDATE' }, { type: 'ELEMENT_MOVE_AND_UPDATE' }, { type: '@@router/LOCATION_CHANGE' });
    await send({ type: LOGOUT, force: true });
    expect(sent('amplitude.setUserId')).toEqual([null]);

    calls = [];
    vi.advanceTimersByTime(2 * HOUR);
    expect(calls).toEqual([]);
  });

  it('reports only the first zoom that reaches or crosses full size', async () => {
    withAnalytics(({ events }) => {
      events.sendAmplitudeZoomEvent(0.5, 0.8);
      events.sendAmplitudeZoomEvent(0.8, 1.2);
      events.sendAmplitudeZoomEvent(1.2, 1);
    });
    await settled();
    expect(calls.filter(([name]) => name === 'amplitude.logEvent')).toEqual([
      ['amplitude.logEvent', 'Zoom changed', { zoomType: 'ZOOM_IN' }],
    ]);
  });

  it('goes on after a service has thrown', async () => {
    vi.stubGlobal('amplitude', {});
    sendFeatureEvent('Checklist', 'CHECKLIST');
    analyticsEvent('used-search');
    await settled();
    expect(sent('Intercom.trackEvent')).toEqual(['used-search']);
  });
});

it.each([
  [4999, [['newrelic.addPageAction', 'elementCreation', { duration: 4999 }]]],
  [5001, []],
])('a creation that took %i ms is reported as %j', async (duration, reports) => {
  startOperation('elementCreation');
  vi.advanceTimersByTime(duration);
  endOperation('elementCreation');
  endOperation('elementCreation');
  await settled();
  expect(calls.filter(([name]) => name === 'newrelic.addPageAction')).toEqual(reports);
});

it('hands the reporting service a failed request without its token or body', () => {
  const config = { url: 'auth/login', data: 'SECRET', headers: { Authorization: 'SECRET' } };
  manuallyReportError({ errorMessage: 'Unable to sign in', error: Object.assign(new Error('Refused'), { config }) });

  expect(sent('Rollbar.configure')).toMatchObject([{ captureIp: 'anonymize' }]);
  expect(sent('Rollbar.error')).toEqual(['Unable to sign in']);
  expect(JSON.stringify(calls)).not.toContain('SECRET');
});

it.each([
  ['gclid=&utm_medium=mail&utm_source=news', { utm_medium: 'cpc', utm_source: 'google' }],
  ['utm_medium=mail&utm_source=news', { utm_medium: 'mail', utm_source: 'news' }],
  ['utm_medium=mail', undefined],
])('reads the campaign of %s', (query, campaign) => {
  expect(getUtmDataFromHref(`https://example.com/?${query}`)).toEqual(campaign);
});

it.each([
  ['?utm_medium=mail&utm_source=news', 'https://www.google.com/', { utm_medium: 'mail', utm_source: 'news' }],
  ['?utm_medium=mail', 'https://bing.google.co.uk/search', { utm_medium: 'organic', utm_source: 'google' }],
  ['', 'https://blog.example.org/post?id=1', { utm_medium: 'referral', utm_source: 'blog.example.org' }],
  ['', 'https://www.quorvine.example/site', undefined],
  ['', '', undefined],
])('tells where a visitor to %j from %j came from', (query, referrer, origin) => {
  expect(getUtmData(`https://app.quorvine.example/${query}`, referrer)).toEqual(origin);
});

it('speaks to the plugins of a native app in place of the page client', async () => {
  const names = ['AmplitudeNativePlugin', 'IntercomPlugin', 'NewRelicCapacitorPlugin'];
  vi.stubGlobal('Capacitor', { Plugins: Object.fromEntries(names.map((name) => [name, spyOn(name)])) });
  await createStore()({ type: 'ANY' });
  sendFeatureEvent('Checklist', 'CHECKLIST');
  await settled();

  expect(calls.filter(([name]) => /Plugin\.(setUserId|initialise)/.test(String(name)))).toEqual([
    ['AmplitudeNativePlugin.setUserId', { userId: USER_ID }],
    ['NewRelicCapacitorPlugin.setUserId', { userId: USER_ID }],
    ['IntercomPlugin.initialiseIntercom', { userId: USER_ID }],
  ]);
  expect(sent('AmplitudeNativePlugin.sendEvent')).toEqual([{ eventType: 'Checklist' }]);
  expect(sent('amplitude.logEvent')).toEqual([]);
});
