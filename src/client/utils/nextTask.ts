import { getPageWindow } from '../platform/environment.ts';

/** Resolves after what the page has to do first, such as to draw; at once when the page goes. */
export function nextTask() {
  const waiting = new AbortController();
  return new Promise<void>((resolve) => {
    setTimeout(resolve);
    getPageWindow()?.addEventListener('pagehide', () => resolve(), { signal: waiting.signal });
  }).finally(() => waiting.abort());
}
