import { hostGlobals } from '../platform/environment.ts';

/** Tells the iOS app at which element to point its sheet for the download. Does nothing in any other host. */
export function registerDownloadSource(domPath: string, offset = { x: 0, y: 0 }) {
  const handler = hostGlobals.webkit?.messageHandlers?.quorvineDownloader;
  if (!handler) return;
  hostGlobals.getElementBoundingRect = (selector) => document.querySelector(selector)?.getBoundingClientRect().toJSON();
  handler.postMessage({ domPath, offset });
}
