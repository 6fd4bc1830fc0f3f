import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { delay } from '#common/utils/lib/delay.ts';
import { loadOnceServed } from './loadOnceServed.ts';
import { refreshPage } from './pageLoad.ts';
import { reloadWhenCodeIsGone } from './reloadForNewBuild.ts';

vi.mock('./pageLoad.ts');

const writePage = (script: string) => `<head><script type="module" src="${script}"></script></head>`;
const servePage = (answer: Response) => vi.stubGlobal('fetch', async () => answer);

beforeEach(() => {
  document.head.innerHTML = writePage('/assets/index-old.js');
  vi.mocked(refreshPage).mockClear();
});

it.each([
  ['a new build', new Response(writePage('/assets/index-new.js')), 1],
  ['the same build', new Response(writePage('/assets/index-old.js')), 0],
  ['an error', new Response('Bad gateway', { status: 502 }), 0],
])('when code cannot be had and the service answers with %s', async (_name, answer, reloads) => {
  servePage(answer);
  reloadWhenCodeIsGone();
  for (const _chunk of ['first', 'second']) window.dispatchEvent(new Event('vite:preloadError'));
  await delay(1);
  expect(refreshPage).toHaveBeenCalledTimes(reloads);
});

it.each([
  ['leaves out a view that has gone with the old build', '/assets/index-new.js', 'nothing'],
  ['rejects for one that is broken', '/assets/index-old.js', 'an error'],
])('%s, whoever calls the reload off', async (_name, script, expected) => {
  vi.stubGlobal('fetch', async () => new Response(writePage(script)));
  const loading = loadOnceServed(() => Promise.reject(new Error('Not found')));
  const answer = await Promise.race([loading.catch(() => 'an error'), delay(50).then(() => 'nothing')]);
  expect(answer).toBe(expected);
});

it('waits for code while a proxy answers in the place of the service', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let isAway = true;
  vi.stubGlobal('fetch', async () => new Response('', { status: isAway ? 404 : 200 }));
  const loading = loadOnceServed(async () => {
    if (isAway) throw new Error('Not found');
    return 'the view';
  });
  await vi.advanceTimersByTimeAsync(5000);
  isAway = false;
  await vi.advanceTimersByTimeAsync(1000);
  expect(await loading).toBe('the view');
});

it('lets a writer finish before it takes the new build', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.stubGlobal('fetch', async () => new Response(writePage('/assets/index-new.js')));
  document.body.innerHTML = '<textarea></textarea>';
  const field = document.querySelector('textarea');
  field?.focus();
  window.dispatchEvent(new Event('vite:preloadError'));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(refreshPage).not.toHaveBeenCalled();

  field?.blur();
  await vi.advanceTimersByTimeAsync(1000);
  expect(refreshPage).toHaveBeenCalledOnce();
});
