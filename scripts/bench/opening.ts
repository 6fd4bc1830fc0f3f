import { setTimeout as sleep } from 'node:timers/promises';
import type { Pipe } from '#chromium/pipe.ts';
import { USER_LOCAL_STORAGE_TOKEN_KEY } from '#client/auth/authConstants.ts';
import { openHeadlessPage } from '#server/app/components/exports/headlessPage.ts';
import { recordDrawTimes, takeTimeOfLastNoteInView, WINDOW_SIZE } from './board.ts';

/** In milliseconds, and enough for what the page puts off until it is idle. */
const OPENING_TIME = 2000;

/**
 * Answers after how many seconds the last note in view was drawn and the page answering. What a test library attaches
 * to a page can cost as much as the page itself, so this does without.
 */
export async function measureOpening(browser: Pipe, address: string, token: string) {
  // A tab that has shown nothing yet makes no use of the compiled code that the browser has kept.
  const page = await openHeadlessPage(browser, 'data:text/html,');
  await page.send('Page.enable');
  // Emulated metrics would cost the page up to 100 ms.
  const { windowId } = await page.send<{ windowId: number }>('Browser.getWindowForTarget');
  await page.send('Browser.setWindowBounds', { windowId, bounds: WINDOW_SIZE });
  const signIn = `localStorage.setItem(${JSON.stringify(USER_LOCAL_STORAGE_TOKEN_KEY)}, ${JSON.stringify(token)})`;
  await page.send('Page.addScriptToEvaluateOnNewDocument', { source: `${signIn}; (${recordDrawTimes})()` });
  await page.send('Page.navigate', { url: address });

  const evaluate = async (expression: string) => {
    const options = { expression, returnByValue: true };
    const { result } = await page.send<{ result: { value: number } }>('Runtime.evaluate', options);
    return result.value;
  };
  do await sleep(OPENING_TIME);
  while (!(await evaluate('drawTimes.size')));
  const time = await evaluate(`(${takeTimeOfLastNoteInView})()`);
  await page.send('Page.close');
  return time / 1000;
}
