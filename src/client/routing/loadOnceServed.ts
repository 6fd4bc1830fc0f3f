import { noop } from 'es-toolkit';
import { delay } from '#common/utils/lib/delay.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { isPageOutdated } from './reloadForNewBuild.ts';

/** The bundler asks for a style sheet only once, so those that failed are noted here. */
const failedSheets = new Set<HTMLLinkElement>();

globalThis.document?.addEventListener(
  'error',
  ({ target }) => {
    if (target instanceof HTMLLinkElement && target.rel === 'stylesheet') failedSheets.add(target);
  },
  true,
);

function reloadFailedSheets() {
  for (const link of failedSheets) link.replaceWith(link.cloneNode());
  failedSheets.clear();
}

/** A proxy may answer in the place of the service, with a refusal of its own. */
const isPageServed = () =>
  fetch('/', { method: 'HEAD' }).then(
    ({ ok }) => ok,
    () => false,
  );

let outage: Promise<void> | undefined;

async function waitUntilServed() {
  while (!(await isPageServed())) await delay(SECOND);
  outage = undefined;
}

/**
 * Waits out an outage that comes before the service worker has kept the build. Code that has gone with an older build
 * never comes: the page is about to be loaded anew, and whoever calls that off can work on without it. Any other failure
 * rejects.
 */
export async function loadOnceServed<Loaded>(load: () => Promise<Loaded>): Promise<Loaded> {
  try {
    return await load();
  } catch {
    // Dozens of views can be waiting, and one of them asks for all.
    outage ??= waitUntilServed();
    await outage;
    reloadFailedSheets();
    return load().catch(async (error) => {
      if (!(await isPageServed())) return loadOnceServed(load);
      return (await isPageOutdated().catch(() => false)) ? new Promise<never>(noop) : Promise.reject(error);
    });
  }
}
