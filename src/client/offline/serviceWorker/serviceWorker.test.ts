/*
 * Loads the service worker script into a faked worker scope and fires its activation. The tests
 * then look at what this leaves behind: whether navigation preload is on, and which caches still
 * exist.
 */
import { afterEach, expect, it, vi } from 'vitest';

afterEach(() => void vi.unstubAllGlobals());

/** Has a worker of the build "new" take over. Answers whether the browser asks for pages ahead of it. */
async function activate(userAgent: string, storage: object) {
  const listeners = new Map<string, (event: { waitUntil: (work: Promise<unknown>) => void }) => void>();
  // A former worker may have left it switched on.
  const preload = { isOn: true };
  const navigationPreload = {
    enable: async () => Object.assign(preload, { isOn: true }),
    disable: async () => Object.assign(preload, { isOn: false }),
  };
  vi.stubGlobal('BUILD', { id: 'new', files: [] });
  vi.stubGlobal('caches', storage);
  vi.stubGlobal('navigator', { userAgent });
  vi.stubGlobal('self', {
    addEventListener: listeners.set.bind(listeners),
    clients: { claim: async () => {} },
    registration: { navigationPreload },
  });
  // The script reads its build id and registers its listeners while it loads. The stubs must
  // therefore stand before the import, and the reset makes each call load it anew.
  vi.resetModules();
  await import('./serviceWorker.ts');

  const work: Promise<unknown>[] = [];
  listeners.get('activate')?.({ waitUntil: (each) => work.push(each) });
  await Promise.all(work);
  // All the work must hang on one promise given to the event, or the browser might stop the worker
  // before it is done.
  expect(work).toHaveLength(1);
  return preload.isOn;
}

it.each([
  ['Chrome/150.0', true],
  ['Firefox/150.0', false],
])('has the browser ask for the page ahead of the worker in %s: %s', async (userAgent, expected) => {
  expect(await activate(userAgent, { keys: async () => [] })).toBe(expected);
});

it('leaves the code of the last build to the pages that are still open', async () => {
  // Cache names come in order of creation. Of the two former builds only the older one goes, the
  // new build's own cache is not a candidate, and the last name lacks the prefix.
  const names = new Set(['quorvine-page-old', 'quorvine-page-last', 'quorvine-page-new', 'other']);
  await activate('', { keys: async () => [...names], delete: async (name: string) => names.delete(name) });
  expect([...names]).toEqual(['quorvine-page-last', 'quorvine-page-new', 'other']);
});
