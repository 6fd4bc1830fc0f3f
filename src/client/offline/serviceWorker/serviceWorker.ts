// Lets the page open while the service is away, and shows what the service tells while no page is open. It imports
// nothing but types, since it is loaded as a classic script.
import type { DesktopNotification } from '#common/notifications/desktopNotification.ts';
import type { PushNotificationMessage } from '#common/notifications/pushNotificationConstants.ts';

/** Put in front of this script by the build, so that every build has a worker of its own. */
declare const BUILD: { id: string; files: string[] };

// The compiler is set up for pages, and knows nothing of a service worker's scope.
type LifecycleEvent = { waitUntil(work: Promise<unknown>): void };
type RequestEvent = {
  request: Request;
  preloadResponse?: Promise<Response | undefined>;
  respondWith(response: Promise<Response>): void;
};
type PushEvent = LifecycleEvent & { data?: { json(): DesktopNotification } };
type ClickEvent = LifecycleEvent & { notification: Notification };
type Page = {
  url: string;
  focused: boolean;
  frameType: string;
  postMessage(message: PushNotificationMessage): void;
  focus(): Promise<unknown>;
};
type WorkerScope = {
  addEventListener(type: 'install' | 'activate', listener: (event: LifecycleEvent) => void): void;
  addEventListener(type: 'fetch', listener: (event: RequestEvent) => void): void;
  addEventListener(type: 'push', listener: (event: PushEvent) => void): void;
  addEventListener(type: 'notificationclick', listener: (event: ClickEvent) => void): void;
  skipWaiting(): Promise<void>;
  clients: {
    claim(): Promise<void>;
    matchAll(options: { type: 'window' }): Promise<Page[]>;
    openWindow(url: string): Promise<unknown>;
  };
  registration: ServiceWorkerRegistration & {
    navigationPreload?: { enable(): Promise<void>; disable(): Promise<void> };
  };
};

const scope = self as unknown as WorkerScope;

const CACHE_PREFIX = 'quorvine-page-';
const cacheName = CACHE_PREFIX + BUILD.id;

const PAGE_PATH = '/';
const CODE_FOLDER = '/assets/';
const OTHER_THAN_THE_PAGE = /^\/(api|media|update|site|outbox)(\/|$)|\.[a-z0-9]+$/i;

/** In milliseconds. A dead line may leave a request without an answer for minutes. */
const PAGE_TIME_LIMIT = 4000;

/** Asked for all at once, the hundreds of files crowd out the page's own requests and swell its process. */
const PARALLEL_DOWNLOADS = 4;

async function install() {
  const cache = await caches.open(cacheName);
  const missing = [PAGE_PATH, ...BUILD.files].values();
  const download = async () => {
    for (const path of missing) await cache.add(path);
  };
  await Promise.all(Array.from({ length: PARALLEL_DOWNLOADS }, download));
  await scope.skipWaiting();
}

/**
 * The browser asks for the page while this worker starts. Firefox shows an error page when that fails, whatever this
 * worker answers. The setting outlives the worker that has made it, so it is switched off there.
 */
const setUpPreload = async ({ navigationPreload }: WorkerScope['registration']) =>
  navigator.userAgent.includes('Firefox') ? navigationPreload?.disable() : navigationPreload?.enable();

/** A page of the last build may be open still, and asks for its code bit by bit. Nobody else has that any more. */
async function activate() {
  const formerNames = (await caches.keys()).filter((name) => name.startsWith(CACHE_PREFIX) && name !== cacheName);
  await Promise.all(formerNames.slice(0, -1).map((name) => caches.delete(name)));
  await setUpPreload(scope.registration);
  await scope.clients.claim();
}

const getKept = (path: string, options?: MultiCacheQueryOptions) =>
  caches.match(path, { ...options, ignoreVary: true }).catch(() => undefined);

const fetchPage = async ({ request, preloadResponse }: RequestEvent) => (await preloadResponse) ?? fetch(request);

/**
 * A proxy answers in place of a service that is away, such as during an update. While it is being set up anew itself, it
 * says 404, which the service never says of the application.
 */
const isProxyFailure = ({ status }: Response) => status === 404 || status >= 500;

/** The service is always asked first, so the kept page hides a newer one only when that is long in coming. */
async function openPage(event: RequestEvent, path: string) {
  // A frame never gets the kept page: only the service knows which addresses may be shown there.
  const isApplication = event.request.destination === 'document' && !OTHER_THAN_THE_PAGE.test(path);
  const fetching = fetchPage(event).catch(() => undefined);
  const late = new Promise<void>((resolve) => setTimeout(resolve, PAGE_TIME_LIMIT));
  const answer = await (isApplication ? Promise.race([fetching, late]) : fetching);
  const isKeptWanted = isApplication && (!answer || isProxyFailure(answer));
  return (isKeptWanted && (await getKept(PAGE_PATH, { cacheName }))) || answer || (await fetching) || Response.error();
}

/** The name of a built file holds a hash of its content, so a kept one is never out of date. */
const getBuildFile = async (request: Request, path: string) => (await getKept(path)) ?? fetch(request);

async function showPushMessage({ title, url, isAwaited, ...options }: DesktopNotification) {
  const pages = await scope.clients.matchAll({ type: 'window' });
  // Whoever has the application before them sees the news there.
  if (!isAwaited && pages.some(({ focused }) => focused)) return;
  await scope.registration.showNotification(title, { ...options, data: { url } });
}

async function openNotified({ notification }: ClickEvent) {
  const { url } = notification.data;
  notification.close();
  const pages = await scope.clients.matchAll({ type: 'window' });
  const page = pages.find(
    (each) => each.frameType === 'top-level' && !OTHER_THAN_THE_PAGE.test(new URL(each.url).pathname),
  );
  if (!page) return scope.clients.openWindow(url);
  page.postMessage({ type: 'NAVIGATE_TO', url });
  return page.focus();
}

scope.addEventListener('install', (event) => event.waitUntil(install()));
scope.addEventListener('activate', (event) => event.waitUntil(activate()));
scope.addEventListener('push', (event) => {
  if (event.data) event.waitUntil(showPushMessage(event.data.json()));
});
scope.addEventListener('notificationclick', (event) => event.waitUntil(openNotified(event)));
scope.addEventListener('fetch', (event) => {
  const { request } = event;
  const { origin, pathname } = new URL(request.url);
  if (request.method !== 'GET' || origin !== location.origin) return;

  if (request.mode === 'navigate') event.respondWith(openPage(event, pathname));
  else if (pathname.startsWith(CODE_FOLDER)) event.respondWith(getBuildFile(request, pathname));
});
