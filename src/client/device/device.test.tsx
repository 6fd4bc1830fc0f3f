import { afterEach, describe, expect, it, vi } from 'vitest';
import { getTimestamp } from '#common/uid/timestamp.ts';

async function loadPage() {
  vi.resetModules();
  return { ...(await import('./deviceService.ts')), ...(await import('./deviceSessionService.ts')) };
}

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  localStorage.clear();
  sessionStorage.clear();
});

describe('device and session ids', () => {
  it('are made on demand, carry their time and survive a reload', async () => {
    vi.spyOn(Date, 'now').mockReturnValue(1_800_000_000_999);
    const page = await loadPage();
    expect(page.retrieveDeviceId()).toBeUndefined();

    const ids = [page.getDeviceId(), page.getSessionId()];
    expect(ids.join(' ')).toMatch(/^qdid-\w{11} qsid-\w{11}$/);
    expect(getTimestamp(page.getDeviceId().slice(5))).toBe(1_800_000_000_000);

    const reloaded = await loadPage();
    expect([reloaded.getDeviceId(), reloaded.getSessionId()]).toEqual(ids);
  });

  it('stay the same while storage refuses every write', async () => {
    vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new Error('Quota exceeded');
    });
    const { getDeviceId, getSessionId } = await loadPage();
    const ids = [getDeviceId(), getSessionId()];
    expect([getDeviceId(), getSessionId()]).toEqual(ids);
  });

  it.each([
    ['qsid-shell', /^qsid-shell$/],
    ['', /^qsid-\w{11}$/],
  ])('ask the shell once in the desktop window and ignore the tab (answer %j)', async (answer, expected) => {
    const requestSessionIdSync = vi.fn(() => answer);
    vi.stubGlobal('desktopIntegration', { requestSessionIdSync });
    sessionStorage.setItem('qsid', 'qsid-tab');
    const { getSessionId } = await loadPage();

    const id = getSessionId();
    expect(id).toMatch(expected);
    expect(getSessionId()).toBe(id);
    expect(requestSessionIdSync).toHaveBeenCalledOnce();
  });
});
