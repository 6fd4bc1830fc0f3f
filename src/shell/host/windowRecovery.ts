import { ignoreFailure } from '#chromium/pipe.ts';
import type { WindowTarget } from './windowTarget.ts';

const MAX_CRASHES = 3;
const CRASH_PERIOD = 60_000;

/** The shell holds the state, so a new page goes on where the crashed one was. */
export function reloadAfterCrash({ page }: WindowTarget, warn: (message: string) => void) {
  let crashTimes: number[] = [];

  page.on('Inspector.targetCrashed', () => {
    crashTimes = [...crashTimes.filter((time) => time > Date.now() - CRASH_PERIOD), Date.now()];
    // The browser's own notice stays, with its button to reload.
    if (crashTimes.length > MAX_CRASHES) return warn('The page keeps crashing, and is not loaded again.');
    warn('The page has crashed, and is loaded again.');
    page.send('Page.reload').catch(ignoreFailure);
  });
}

/**
 * The bridge stops what the page itself does. A foreign frame still sends the whole window elsewhere, and so does a link
 * in a PDF document.
 */
export function keepAtOrigin({ page, targetId }: WindowTarget, origin: string, onLink: (address: string) => void) {
  let ownUrl = origin;
  let isReturning = false;
  /** Where a link leads, before that site sends on whoever has not logged in there. */
  let requestedUrl: string | undefined;

  const isOwn = (url: string) => URL.parse(url)?.origin === origin;

  page.on<{ frameId: string; url: string }>('Page.navigatedWithinDocument', ({ frameId, url }) => {
    if (frameId === targetId && isOwn(url)) ownUrl = url;
  });

  page.on<{ frameId: string; url: string }>('Page.frameStartedNavigating', ({ frameId, url }) => {
    if (frameId === targetId) requestedUrl = url;
  });

  type Frame = { id: string; url: string; urlFragment?: string; unreachableUrl?: string };
  page.on<{ frame: Frame }>('Page.frameNavigated', ({ frame: { id, url, urlFragment = '', unreachableUrl } }) => {
    if (id !== targetId) return;
    const address = unreachableUrl ?? url + urlFragment;
    if (isOwn(address)) {
      ownUrl = address;
      // "Back" must not lead to the foreign page.
      if (isReturning) page.send('Page.resetNavigationHistory').catch(ignoreFailure);
      isReturning = false;
    } else {
      if (!isReturning) onLink(requestedUrl ?? address);
      isReturning = true;
      page.send('Page.navigate', { url: ownUrl }).catch(ignoreFailure);
    }
  });
}
