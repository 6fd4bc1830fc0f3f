import { afterEach, expect, it, vi } from 'vitest';

afterEach(() => vi.unstubAllGlobals());

it('counts the shell as the desktop application without a page, whatever Node offers', async () => {
  const setItem = vi.fn();
  vi.stubGlobal('localStorage', { setItem, removeItem: vi.fn(), getItem: () => 'stored' });
  vi.stubGlobal('qvSession', { sessionId: 'qsid-shell' });
  vi.stubGlobal('__clientconf', { appVersion: '1.2.3' });
  const { platformSingleton } = await import('./platformSingleton.ts');
  const { getDeviceId } = await import('../device/deviceService.ts');
  const { getSessionId } = await import('../device/deviceSessionService.ts');

  expect(platformSingleton).toMatchObject({
    appType: 'electron-mac',
    appVersion: '1.2.3',
    userAgent: '',
    features: { supportsLocalStorage: false, supportsWebSockets: false },
  });
  expect(getSessionId()).toBe('qsid-shell');
  expect(getDeviceId()).toMatch(/^qdid-/);
  expect(setItem).not.toHaveBeenCalled();
});
