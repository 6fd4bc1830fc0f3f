import { ignoreFailure, type Pipe, type Session } from '#chromium/pipe.ts';
import type { Browser } from './browser.ts';
import { finishesWithin } from './waiting.ts';

export type TargetInfo = { targetId: string; url: string };
type Attachment = { sessionId: string; targetInfo: TargetInfo };

export type WindowTarget = {
  page: Session;
  /** Also the id of the top frame. */
  targetId: string;
  closed: Promise<void>;
  openPage(url: string): void;
};

const ADDRESS_TIMEOUT = 2000;

/** Closes a page that a foreign frame or the browser's text menu has opened, and hands on where it was going. */
function createPageDiverter(pipe: Pipe, mayStay: (address: string) => boolean, onLink: (address: string) => void) {
  const awaited = new Map<string, (address: string) => void>();

  function noteAddress({ targetId, url }: TargetInfo) {
    if (url && url !== 'about:blank') awaited.get(targetId)?.(url);
  }
  pipe.on<{ targetInfo: TargetInfo }>('Target.targetInfoChanged', ({ targetInfo }) => noteAddress(targetInfo));

  return async ({ sessionId, targetInfo }: Attachment) => {
    const { targetId } = targetInfo;
    const page = pipe.getSession(sessionId);
    const address = Promise.withResolvers<string>();
    awaited.set(targetId, address.resolve);
    noteAddress(targetInfo);

    // The page's first request is held back. A page without an opener may be under way already.
    page.on<{ request: { url: string; urlFragment?: string } }>('Fetch.requestPaused', ({ request }) =>
      address.resolve(request.url + (request.urlFragment ?? '')),
    );
    if (!targetInfo.url.startsWith('devtools:')) page.send('Fetch.enable').catch(ignoreFailure);
    // While the new page waits, the one that opened it is frozen.
    page.send('Runtime.runIfWaitingForDebugger').catch(ignoreFailure);

    const url = (await finishesWithin(ADDRESS_TIMEOUT, address.promise)) ? await address.promise : undefined;
    awaited.delete(targetId);
    if (url && mayStay(url)) return void page.send('Fetch.disable').catch(ignoreFailure);
    pipe.send('Target.closeTarget', { targetId }).catch(ignoreFailure);
    if (url) onLink(url);
  };
}

/** Takes hold of the browser's first page, which is the window. Of later ones, developer tools and `openPage` stay. */
export async function attachToWindow({ pipe, ended }: Browser, onLink: (address: string) => void) {
  const first = Promise.withResolvers<Attachment>();
  const openedAddresses = new Set<string>();
  const mayStay = (address: string) => address.startsWith('devtools:') || openedAddresses.delete(address);
  const divertPage = createPageDiverter(pipe, mayStay, onLink);
  let hasWindow = false;

  pipe.on<Attachment>('Target.attachedToTarget', (attachment) => {
    if (hasWindow) return void divertPage(attachment);
    hasWindow = true;
    pipe.getSession(attachment.sessionId).send('Runtime.runIfWaitingForDebugger').catch(ignoreFailure);
    first.resolve(attachment);
  });
  const filter = [{ type: 'page' }];
  await Promise.all([
    pipe.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true, filter }),
    pipe.send('Target.setDiscoverTargets', { discover: true, filter }),
  ]);

  const attachment = await Promise.race([first.promise, ended]);
  if (!('sessionId' in attachment)) throw new Error(`The browser has ended. ${attachment.complaint}`);

  const closed = new Promise<void>((resolve) => {
    pipe.on<{ sessionId: string }>('Target.detachedFromTarget', ({ sessionId }) => {
      if (sessionId === attachment.sessionId) resolve();
    });
    void ended.then(() => resolve());
  });
  function openPage(url: string) {
    openedAddresses.add(url);
    pipe.send('Target.createTarget', { url, newWindow: true }).catch(ignoreFailure);
  }
  return { page: pipe.getSession(attachment.sessionId), targetId: attachment.targetInfo.targetId, closed, openPage };
}
