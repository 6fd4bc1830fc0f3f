import { chromium } from '@playwright/test';
import { mapValues } from 'es-toolkit';
import { locateBrowser } from '#chromium/locate.ts';
import type { TestService } from '#server/testing/testService.ts';
import type { Bench } from './bench.ts';

/** A figure for each row of the bench, or NaN for all of them where the run has failed. */
export type Figures = Record<string, number | undefined>;

export async function runBench({ rows, measure }: Bench, service: TestService): Promise<Figures> {
  const browser = await chromium.launch({ executablePath: locateBrowser(process.env) });
  try {
    return await measure({ browser, service });
  } catch (error) {
    console.error(error);
    return mapValues(rows, () => Number.NaN);
  } finally {
    await browser.close();
  }
}
