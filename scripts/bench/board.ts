import type { Browser, Page, Response } from '@playwright/test';
import { USER_LOCAL_STORAGE_TOKEN_KEY } from '#client/auth/authConstants.ts';
import type { TestService } from '#server/testing/testService.ts';
import { addSampleNotes, type SampleNote } from '../lib/sampleNotes.ts';

export const WINDOW_SIZE = { width: 1440, height: 900 };

/** Long enough for what the page puts off until it is idle. */
const SETTLE_TIME = 1500;
const STEP_TIMEOUT = 15_000;

/** When each note was first on the screen, by the id of its node. */
type WindowWithDrawTimes = Window & { drawTimes?: Map<string, number> };

/** Runs in the page, before its own scripts. A task that is queued in a frame runs after that frame's paint, as a click would. */
export function recordDrawTimes() {
  // Nobody ends the recording after a reload, and its own work in each frame would count as the page's.
  const [navigation] = performance.getEntriesByType('navigation');
  if (navigation instanceof PerformanceNavigationTiming && navigation.type === 'reload') return;

  const drawTimes = new Map<string, number>();
  Object.assign(window, { drawTimes });

  function checkFrame() {
    if (!(window as WindowWithDrawTimes).drawTimes) return;
    const fresh = [...document.querySelectorAll('.Card')].filter((note) => !drawTimes.has(note.id) && note.textContent);
    setTimeout(() => {
      for (const { id } of fresh) if (!drawTimes.has(id)) drawTimes.set(id, performance.now());
    });
    requestAnimationFrame(checkFrame);
  }
  requestAnimationFrame(checkFrame);
}

/** Runs in the page, and ends the recording. */
export function takeTimeOfLastNoteInView() {
  const page: WindowWithDrawTimes = window;
  const inView = [...document.querySelectorAll('.Card')].filter((note) => {
    const { left, top } = note.getBoundingClientRect();
    return left < innerWidth && top < innerHeight;
  });
  const time = Math.max(...inView.map(({ id }) => page.drawTimes?.get(id) ?? performance.now()));
  page.drawTimes = undefined;
  return time;
}

/** A new account, whose home board is full of notes. */
export async function addNotesBoard(service: TestService, count: number) {
  const account = await service.signUp();
  const notes = addSampleNotes(service.stores, { boardId: account.homeId, userId: account.userId, count });
  return { ...account, notes };
}

/** A browser's storage in which the account is signed in. */
const signInAt = (browser: Browser, origin: string, token: string) =>
  browser.newContext({
    viewport: WINDOW_SIZE,
    storageState: {
      cookies: [],
      origins: [{ origin, localStorage: [{ name: USER_LOCAL_STORAGE_TOKEN_KEY, value: token }] }],
    },
  });

/** Answers after how many milliseconds the last note in view was drawn and the page answering. */
export async function openPage(page: Page, address: string) {
  page.setDefaultTimeout(STEP_TIMEOUT);
  await page.addInitScript(recordDrawTimes);
  await page.goto(address);
  await page.waitForFunction(() => (window as WindowWithDrawTimes).drawTimes?.size, undefined, { polling: 100 });
  await page.waitForTimeout(SETTLE_TIME);
  return page.evaluate(takeTimeOfLastNoteInView);
}

/** A board with this many notes, opened with an empty cache. */
export async function openBoard({ browser, service }: { browser: Browser; service: TestService }, count: number) {
  const { notes, ...account } = await addNotesBoard(service, count);
  const context = await signInAt(browser, service.origin, account.token);
  const page = await context.newPage();
  const responses: Response[] = [];
  page.on('response', (response) => responses.push(response));
  const openingTime = await openPage(page, `${service.origin}/${account.homeId}`);

  const devTools = await context.newCDPSession(page);
  // Times are by the thread's own clock, so that other programs on the machine count as little as possible.
  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });

  const countMovedNotes = () =>
    notes.filter(({ id, x }) => service.stores.elements.get(id)?.location?.position?.x !== x).length;

  return { browser, page, devTools, account, notes, responses, openingTime, countMovedNotes };
}

export type BenchBoard = Awaited<ReturnType<typeof openBoard>>;

export const getViewport = (page: Page) => page.locator('#canvas-viewport');

/** Scrolls to a note, which is not on the page while it is far away, and answers a point on its text. */
export async function revealNote(page: Page, { id, x, y }: SampleNote) {
  await getViewport(page).evaluate(
    (viewport, position) => {
      const gridSize = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
      viewport.scrollTo(position.x * gridSize - innerWidth / 3, position.y * gridSize - innerHeight / 3);
    },
    { x, y },
  );
  const box = await page.locator(`#el-${id}`).boundingBox();
  if (!box) throw new Error('The note is not on the screen.');
  return { x: box.x + 40, y: box.y + 24 };
}
