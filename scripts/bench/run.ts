import { chromium } from '@playwright/test';
import { locateBrowser } from '#chromium/locate.ts';
import type { TestService } from '#server/testing/testService.ts';
import { openBoard } from './board.ts';
import type { Row } from './rows.ts';

export type Sample = { row: Row; size: number; value?: number; hasFailed?: boolean };

/** One run on one board, in a browser of its own. */
export async function measureRun(service: TestService, size: number, rows: readonly Row[]) {
  const browser = await chromium.launch({ executablePath: locateBrowser(process.env) });
  const samples: Sample[] = [];
  try {
    const board = await openBoard(browser, service, size);
    for (const row of rows) samples.push({ row, size, value: await row.measure(board) });
  } catch (error) {
    // The page is in an unknown state, so the rows after the failed one are not tried.
    const missed = rows.slice(samples.length);
    console.error(`${size} notes, ${missed[0]?.name}:`, error);
    samples.push(...missed.map((row) => ({ row, size, hasFailed: true })));
  } finally {
    await browser.close();
  }
  return samples;
}
