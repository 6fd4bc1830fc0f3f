import type { Line } from '../bridge.ts';

/**
 * When a database cannot be written on a full disk, the browser opens a bubble. An application window has no place for
 * it: it stands outside the screen and takes the keys, while the page still counts as focused.
 */
export function reportStorageFailure({ post }: Line) {
  const openDatabase = IDBFactory.prototype.open;
  // The bubble comes a moment after the failure.
  const report = () => void setTimeout(() => document.hasFocus() && post({ channel: 'storage-failed' }), 1000);

  IDBFactory.prototype.open = function open(...args) {
    const request = openDatabase.apply(this, args);
    request.addEventListener('error', report);
    request.addEventListener('success', () => request.result.addEventListener('abort', report));
    return request;
  };
}
