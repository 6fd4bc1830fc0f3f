import type { Line } from '../bridge.ts';

/**
 * When a database cannot be written on a full disk, the browser opens a bubble. An application window has no place for
 * it: it stands outside the screen and takes the keys, while the page still counts as focused.
 */
export function reportStorageFailure({ post }: Line) {
  const openDatabase = IDBFactory.prototype.open;
  let stepsLeft = 0;
  let timer: ReturnType<typeof setInterval> | undefined;

  function step() {
    if (document.hasFocus()) post({ channel: 'storage-failed' });
    if (--stepsLeft > 0) return;
    clearInterval(timer);
    timer = undefined;
  }

  /** The bubble comes a moment after the failure, and nothing tells when. Each step without it loses some keys. */
  function report() {
    stepsLeft = 15;
    timer ??= setInterval(step, 100);
  }

  IDBFactory.prototype.open = function open(...args) {
    const request = openDatabase.apply(this, args);
    request.addEventListener('error', report);
    request.addEventListener('success', () => {
      request.result.addEventListener('abort', report);
      // A failure between two transactions aborts none, but ends the connection.
      request.result.addEventListener('close', report);
    });
    return request;
  };
}
