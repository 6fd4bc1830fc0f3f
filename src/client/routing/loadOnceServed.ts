import { delay } from '#common/utils/lib/delay.ts';
import { SECOND } from '#common/utils/timeUtil.ts';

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

const isPageServed = () =>
  fetch('/', { method: 'HEAD' }).then(
    () => true,
    () => false,
  );

let outage: Promise<void> | undefined;

async function waitUntilServed() {
  while (!(await isPageServed())) await delay(SECOND);
  outage = undefined;
}

/** Waits out an outage that comes before the service worker has kept the build. Any other failure rejects. */
export async function loadOnceServed<Loaded>(load: () => Promise<Loaded>): Promise<Loaded> {
  try {
    return await load();
  } catch {
    // Dozens of views can be waiting, and one of them asks for all.
    outage ??= waitUntilServed();
    await outage;
    reloadFailedSheets();
    return load().catch(async (error) => ((await isPageServed()) ? Promise.reject(error) : loadOnceServed(load)));
  }
}
