import { afterEach, expect, it, vi } from 'vitest';

afterEach(() => void vi.unstubAllGlobals());

it.each([
  ['Chrome/150.0', true],
  ['Firefox/150.0', false],
])('has the browser ask for the page ahead of the worker in %s: %s', async (userAgent, expected) => {
  const listeners = new Map<string, (event: { waitUntil: (work: Promise<unknown>) => void }) => void>();
  // A former worker may have left it switched on.
  const preload = { isOn: true };
  const navigationPreload = {
    enable: async () => Object.assign(preload, { isOn: true }),
    disable: async () => Object.assign(preload, { isOn: false }),
  };
  vi.stubGlobal('BUILD', { id: 'new', files: [] });
  vi.stubGlobal('caches', { keys: async () => [] });
  vi.stubGlobal('navigator', { userAgent });
  vi.stubGlobal('self', {
    addEventListener: listeners.set.bind(listeners),
    clients: { claim: async () => {} },
    registration: { navigationPreload },
  });
  vi.resetModules();
  await import('./serviceWorker.ts');

  const work: Promise<unknown>[] = [];
  listeners.get('activate')?.({ waitUntil: (each) => work.push(each) });
  await Promise.all(work);
  expect([work.length, preload.isOn]).toEqual([1, expected]);
});
