import { setTimeout as sleep } from 'node:timers/promises';
import { isEqual, Semaphore } from 'es-toolkit';
import { ignoreFailure, type Session } from '#chromium/pipe.ts';
import { MAX_IMAGE_SIZE } from '#common/files/fileConstants.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import type { GuestCall } from '../../http/route.ts';
import { safeFetch } from '../media/safeFetch.ts';
import { cannotExport } from './exportRefusals.ts';
import { withHeadlessPage } from './headlessPage.ts';

const POLL_INTERVAL = 100;
const QUIET_TIME = 500;
/** The code of a view may be long in starting up after it has loaded. */
const QUIET_TIME_WITH_EMPTY_ELEMENTS = 8000;
const PIXELS_PER_INCH = 96;
/** PDF readers open no larger page. */
const MAX_PAGE_INCHES = 200;
/** The browser draws no larger picture in one piece. */
const MAX_PICTURE_SIDE = 16_000;
const MAX_PICTURE_PIXELS = 60e6;
const MIN_SCALE = 0.1;

const READ_PAGE = `(() => {
  const root = document.getElementById('export-root');
  if (document.querySelector('.BoardPreviewWorkspace [role=alert]')) return 'failed';
  if (!root || document.fonts.status !== 'loaded') return null;
  return { width: root.offsetWidth, height: root.offsetHeight, hasEmptyElements: !!root.querySelector('.Element:empty') };
})()`;

type PageState = Size & { hasEmptyElements: boolean };

type CanvasExport = {
  boardId: string;
  title: string;
  isPdf: boolean;
  isSharp: boolean;
  permissionId?: string;
  locale?: string;
  timezone?: string;
};
type PausedRequest = { requestId: string; resourceType: string; request: { url: string } };

/** Of one board. Each may have 50 MB, and is held in several forms while it is handed over. */
const MAX_FETCHED_AT_ONCE = 3;

/** A board names any address that its authors like, and this browser stands inside the service's network. */
function guardRequests({ storage, getOwnOrigin, getOwnFilesOrigin }: GuestCall, page: Session) {
  const fetchTurns = new Semaphore(MAX_FETCHED_AT_ONCE);
  const handOverTurns = new Semaphore(1);

  async function handOver({ requestId }: PausedRequest, { contentType, data }: { contentType: string; data: Buffer }) {
    await handOverTurns.acquire();
    const responseHeaders = [
      { name: 'Content-Type', value: contentType },
      { name: 'Access-Control-Allow-Origin', value: '*' },
    ];
    return page
      .send('Fetch.fulfillRequest', { requestId, responseCode: 200, responseHeaders, body: data.toString('base64') })
      .finally(() => handOverTurns.release());
  }

  async function fetchPicture(paused: PausedRequest) {
    await fetchTurns.acquire();
    try {
      await handOver(paused, await safeFetch(storage, paused.request.url, { maxSize: MAX_IMAGE_SIZE }));
    } finally {
      fetchTurns.release();
    }
  }

  function answer(paused: PausedRequest): Promise<unknown> | undefined {
    const { requestId, resourceType } = paused;
    const { url } = paused.request;
    const refuse = () => page.send('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' });
    const isOurs = URL.parse(url)?.origin === getOwnOrigin();
    const isOtherPage = resourceType === 'Document' && !url.startsWith(`${getOwnOrigin()}/preview/`);
    if (isOurs && !isOtherPage) return page.send('Fetch.continueRequest', { requestId });
    // A player whose request gets no answer stands there at rest; after a refusal it would say that it cannot play.
    if (resourceType === 'Media') return undefined;
    if (resourceType !== 'Image') return refuse();
    if (!storage.find(url)) return fetchPicture(paused).catch(refuse);
    // People may reach the stored files under a name that leads nowhere from here.
    return page.send('Fetch.continueRequest', { requestId, url: getOwnFilesOrigin() + new URL(url).pathname });
  }

  page.on<PausedRequest>('Fetch.requestPaused', (paused) => void answer(paused)?.catch(ignoreFailure));
  return page.send('Fetch.enable');
}

/** Answers a function that waits until the board is drawn and nothing has loaded or moved for a moment. */
async function watchPage(page: Session) {
  const loading = new Set<string>();
  let lastChange = Date.now();
  const noteEnd = ({ requestId }: { requestId: string }) => {
    loading.delete(requestId);
    lastChange = Date.now();
  };
  // The end of a worker's script is told to the worker alone; its request has no loader.
  page.on<{ requestId: string; loaderId: string; type: string }>(
    'Network.requestWillBeSent',
    ({ requestId, loaderId, type }) => loaderId && type !== 'Media' && loading.add(requestId),
  );
  page.on('Network.loadingFinished', noteEnd);
  page.on('Network.loadingFailed', noteEnd);
  await page.send('Network.enable');
  await page.send('Network.setBypassServiceWorker', { bypass: true });

  return async function getSettledSize(): Promise<Size> {
    for (let last: PageState | null | undefined; ; await sleep(POLL_INTERVAL)) {
      const { result } = await page.send<{ result: { value?: PageState | 'failed' | null } }>('Runtime.evaluate', {
        expression: READ_PAGE,
        returnByValue: true,
      });
      const size = result.value;
      if (size === 'failed') throw cannotExport('The board could not be opened');
      if (!isEqual(size, last) || loading.size > 0) lastChange = Date.now();
      else if (size) {
        const quietTime = size.hasEmptyElements ? QUIET_TIME_WITH_EMPTY_ELEMENTS : QUIET_TIME;
        if (Date.now() - lastChange > quietTime) return size;
      }
      last = size;
    }
  };
}

/** Numbers, dates, what formulas make of them, and the look of Chinese characters are as on the caller's screen. */
async function setRegion(page: Session, { locale, timezone }: CanvasExport) {
  if (locale) {
    await page.send('Emulation.setUserAgentOverride', { userAgent: '', acceptLanguage: locale });
    const source = `addEventListener('DOMContentLoaded', () => (document.documentElement.lang = ${JSON.stringify(locale)}))`;
    await page.send('Page.addScriptToEvaluateOnNewDocument', { source });
  }
  if (timezone) await page.send('Emulation.setTimezoneOverride', { timezoneId: timezone });
}

/** The page gets the caller's rights and no more: their session, or the link that they have proved. */
async function openPreview(call: GuestCall, page: Session, { boardId, isSharp, permissionId = '' }: CanvasExport) {
  const { session, sessions, holder, permissions, permissionTokens } = call;
  const url = new URL(`/preview/${boardId}?hide_inbox=true`, call.getOwnOrigin());
  if (isSharp) url.searchParams.set('image_quality', 'high');

  const link = permissions.getActive(permissionId);
  if (link && holder.links?.some(({ aclId, isLocked }) => aclId === link.aclId && !isLocked))
    url.searchParams.set('tokens', await permissionTokens.issue(link, link.passwordVersion));
  if (session) {
    const source = `localStorage.setItem('token', ${JSON.stringify(await sessions.getToken(session))})`;
    await page.send('Page.addScriptToEvaluateOnNewDocument', { source });
  }
  await page.send('Page.navigate', { url: url.href });
}

function fitScale(wanted: number, ...limits: number[]) {
  const scale = Math.min(wanted, ...limits);
  if (scale < MIN_SCALE) throw cannotExport('The cards lie too far apart to export');
  return scale;
}

async function print(page: Session, { width, height }: Size, title: string) {
  const scale = fitScale(1, (MAX_PAGE_INCHES * PIXELS_PER_INCH) / Math.max(width, height));
  // Readers name the file's window by it.
  if (title) await page.send('Runtime.evaluate', { expression: `document.title = ${JSON.stringify(title)}` });
  return page.send<{ data: string }>('Page.printToPDF', {
    scale,
    paperWidth: (width * scale) / PIXELS_PER_INCH,
    paperHeight: (height * scale) / PIXELS_PER_INCH,
    ...{ marginTop: 0, marginRight: 0, marginBottom: 0, marginLeft: 0 },
    printBackground: true,
    pageRanges: '1',
  });
}

/** A picture or a one-page PDF of the board's preview page. */
export const exportCanvas = (call: GuestCall, request: CanvasExport) =>
  withHeadlessPage(call.browser, async (page) => {
    await page.send('Page.enable');
    await page.send('Emulation.setEmulatedMedia', { media: 'screen' });
    await setRegion(page, request);
    await guardRequests(call, page);
    const getSettledSize = await watchPage(page);
    await openPreview(call, page, request);

    // With all of the board in view, its last pictures are loaded too, and may make the board larger.
    let size = await getSettledSize();
    for (let shown: Size | undefined; !isEqual(shown, size); size = await getSettledSize()) {
      const { width, height } = size;
      const deviceScaleFactor = fitScale(
        request.isSharp ? 2 : 1,
        MAX_PICTURE_SIDE / Math.max(width, height),
        Math.sqrt(MAX_PICTURE_PIXELS / (width * height)),
      );
      await page.send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor, mobile: false });
      shown = size;
    }

    const { data } = await (request.isPdf
      ? print(page, size, request.title)
      : page.send<{ data: string }>('Page.captureScreenshot'));
    return Buffer.from(data, 'base64');
  });
