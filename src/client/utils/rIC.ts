/**
 * Runs work when the browser is idle, or from a short timer where `requestIdleCallback` is
 * missing. The choice is made once on loading, so a handle from `rIC` always suits `cancelIC`.
 */
const IDLE_BUDGET_MS = 50;

const usePolyfill = typeof requestIdleCallback === 'undefined';

function requestIdleCallbackPolyfill(callback: IdleRequestCallback): number {
  // Counted from the request: a callback that starts 20 ms later has 30 ms left.
  const deadline = Date.now() + IDLE_BUDGET_MS;
  const timeRemaining = () => Math.max(0, deadline - Date.now());
  return Number(setTimeout(() => callback({ didTimeout: false, timeRemaining }), 1));
}

const cancelIdleCallbackPolyfill = (handle: number): void => clearTimeout(handle);

export const rIC = (callback: IdleRequestCallback, options?: IdleRequestOptions): number =>
  usePolyfill ? requestIdleCallbackPolyfill(callback) : requestIdleCallback(callback, options);

export const cancelIC = (handle: number): void =>
  usePolyfill ? cancelIdleCallbackPolyfill(handle) : cancelIdleCallback(handle);

/** Runs once at the next idle time, with the arguments of the first call. */
export function rICThrottle<Args extends unknown[]>(run: (...args: Args) => void) {
  let request: number | undefined;

  const throttled = (...args: Args) => {
    request ??= rIC(() => {
      // Cleared before `run`, so that a call made during it books another.
      request = undefined;
      run(...args);
    });
  };
  throttled.cancel = () => {
    if (request !== undefined) cancelIC(request);
    request = undefined;
  };
  return throttled;
}
