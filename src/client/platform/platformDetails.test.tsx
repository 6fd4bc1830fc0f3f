import { afterEach, describe, expect, it, vi } from 'vitest';
import { updatePlatformDetails } from './platformActions.ts';
import { getInitialPlatformDetails } from './platformInitialisationUtils.ts';
import { platformReducer } from './platformReducer.ts';
import { platformSingleton } from './platformSingleton.ts';

type Device = { agent: string; touch?: boolean; width?: number; ratio?: number; installed?: boolean };

function detect({ agent, touch = false, width = 1440, ratio = 1, installed = false }: Device) {
  vi.stubGlobal('window', {
    document,
    navigator: { userAgent: agent, appVersion: agent },
    screen: { width, height: 915 },
    devicePixelRatio: ratio,
    matchMedia: (query: string) => ({ matches: installed && query.includes('standalone') }),
    ...(touch && { ontouchstart: null }),
  });
  return getInitialPlatformDetails();
}

afterEach(() => {
  vi.unstubAllGlobals();
  localStorage.clear();
});

describe('platform details', () => {
  it.each<[Device, string]>([
    [{ agent: '' }, 'unknown, desktop, unknown, Desktop web'],
    [{ agent: 'X11; Linux Chrome' }, 'unix, desktop, chrome, Desktop web'],
    [
      { agent: 'X11; Linux Chrome', touch: true, width: 412, ratio: 2 },
      'android, phone, android-chrome, Android phone web',
    ],
    [{ agent: 'X11; Linux Chrome', touch: true, width: 800, ratio: 2 }, 'unix, desktop, chrome, Desktop web'],
    [{ agent: 'Windows Chrome Edg', installed: true }, 'windows, desktop, chrome, Windows PWA'],
    [{ agent: 'Macintosh Firefox' }, 'mac, desktop, firefox, Desktop web'],
    [{ agent: 'Macintosh', touch: true }, 'ipad, tablet, ios-safari, iPad web'],
    [{ agent: 'iPhone like Mac Chrome' }, 'iphone, phone, ios-safari, iPhone web'],
    [{ agent: 'Android Mobile Firefox', width: 599 }, 'android, phone, firefox, Android phone web'],
    [{ agent: 'Android Mobile Firefox', width: 600 }, 'android, tablet, firefox, Android tablet web'],
    [{ agent: 'Android Firefox', width: 400 }, 'android, tablet, firefox, Android tablet web'],
  ])('reads %j as %s', (device, expected) => {
    const { type, formFactor, browserEngine, applicationPlatform } = detect(device);
    expect([type, formFactor, browserEngine, applicationPlatform].join(', ')).toBe(expected);
  });

  it('knows the desktop window by its bridge, although it looks like an installed web app', () => {
    vi.stubGlobal('desktopIntegration', {});
    expect(detect({ agent: 'Windows Chrome', installed: true })).toMatchObject({
      appType: 'electron-mac',
      os: 'windows',
    });
  });

  it.each([
    ['Macintosh', 'quorvine.lastAppMode', 'mobileLegacy', 'mobile'],
    ['Macintosh', 'quorvine.gridSize', 'mobile', 'mobile'],
    ['iPhone', 'quorvine.lastAppMode', 'desktop', 'desktop'],
    ['iPhone', 'quorvine.lastAppMode', 'nonsense', 'mobile'],
  ])('starts a %s with %s = %s in the %s layout', (agent, key, value, expected) => {
    localStorage.setItem(key, value);
    expect(detect({ agent }).appMode).toBe(expected);
  });

  it('starts a small tablet in the mobile layout, which it would have after a reload', () => {
    expect(detect({ agent: 'Android', touch: true, width: 600 }).appMode).toBe('mobile');
  });

  it('carries a new layout to the slice, the singleton and the next start, but not into a reset', () => {
    const state = platformReducer(undefined, updatePlatformDetails({ appMode: 'mobile' }));
    expect([state, platformSingleton, getInitialPlatformDetails()].map(({ appMode }) => appMode)).toEqual([
      'mobile',
      'mobile',
      'mobile',
    ]);
    expect(platformReducer(undefined, updatePlatformDetails({})).appMode).toBe('desktop');
  });
});
