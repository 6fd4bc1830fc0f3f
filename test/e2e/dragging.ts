import { expect, type Locator, type Page } from '@playwright/test';
import { FIRST_HOVER_DELAY } from '#client/element/dnd/hoverDelays.ts';

export type ScreenPoint = { x: number; y: number };
/** A locator stands for the middle of its element. */
export type DragPlace = Locator | ScreenPoint;

type DragOptions = { modifiers?: ('Alt' | 'Shift')[] };

/** Further than the browser lets the mouse travel before it takes a press for a drag. */
const START_DISTANCE = 8;

async function toPoint(place: DragPlace): Promise<ScreenPoint> {
  if ('x' in place) return place;
  await place.waitFor();
  const box = await place.boundingBox();
  if (!box) throw new Error(`Not on screen: ${place}`);
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

export const waitForPaint = (page: Page) =>
  page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));

/** The creation tool of that kind ("card", "board"), after leaving the tools of whatever is selected or edited. */
export async function reachTool(page: Page, kind: string) {
  const tool = page.locator(`#element-tool-${kind}`);
  const back = page.locator('#toolbar .ToolbarDismissTool');
  await expect(async () => {
    if (await back.isVisible()) await back.click({ timeout: 1000 });
    expect(await tool.isVisible()).toBe(true);
  }).toPass({ intervals: [50], timeout: 15_000 });
  return tool;
}

/** A creation tool under "More", once the popup has come to rest. */
export async function reachMoreTool(page: Page, kind: string) {
  await page.locator('#toolbar .MoreTool').click();
  const tool = page.locator(`#element-tool-${kind}`);
  await tool.hover();
  return tool;
}

/** Presses the mouse and moves it until the drag has begun. */
export async function startDrag(page: Page, from: DragPlace) {
  const { x, y } = await toPoint(from);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + START_DISTANCE, y + START_DISTANCE);
}

export async function moveDrag(page: Page, to: DragPlace) {
  const { x, y } = await toPoint(to);
  await page.mouse.move(x, y, { steps: 4 });
  // The move that enters a node only announces the drag; the next one lets the node accept it.
  // Of the moves within one frame only the first is heard.
  // A target is told the position of the move before. A browser keeps repeating the last one, as is done here.
  for (let repeat = 0; repeat < 2; repeat++) {
    await waitForPaint(page);
    await page.mouse.move(x, y);
  }
  await waitForPaint(page);
}

export async function drop(page: Page) {
  await page.mouse.up();
  await page.locator('.WorkspaceDragLayer').waitFor({ state: 'detached' });
}

/** The point that was pressed ends at `to`. The modifiers are held from the first movement on. */
export async function drag(page: Page, from: DragPlace, to: DragPlace, { modifiers = [] }: DragOptions = {}) {
  await startDrag(page, from);
  for (const key of modifiers) await page.keyboard.down(key);
  await moveDrag(page, to);
  await drop(page);
  for (const key of modifiers) await page.keyboard.up(key);
}

/** Holds back the timers of this delay, which a slow machine would overrun. Answers the function that ends it. */
export async function holdTimers(page: Page, delay: number) {
  const timers = await page.evaluateHandle((heldDelay) => {
    const original = window.setTimeout;
    const setTimeout = (handler: TimerHandler, delay?: number, ...args: unknown[]) =>
      original(handler, delay === heldDelay ? 60_000 : delay, ...args);
    Object.assign(window, { setTimeout });
    return { restore: () => void Object.assign(window, { setTimeout: original }) };
  }, delay);
  return () => timers.evaluate(({ restore }) => restore());
}

/** On a slow machine the last moves take so long that the board would open before the drop. */
export const keepBoardsShut = (page: Page) => holdTimers(page, FIRST_HOVER_DELAY);

export async function dragOntoTile(page: Page, from: DragPlace, tile: Locator) {
  const letBoardsOpen = await keepBoardsShut(page);
  await drag(page, from, tile);
  await letBoardsOpen();
}
