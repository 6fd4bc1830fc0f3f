import { gzipSync } from 'node:zlib';
import { sum } from 'es-toolkit';
import type { BenchBoard } from './board.ts';

/** The scripts that the page has asked for by a time of its own clock, in kB of gzip. */
export async function measureScripts({ page, responses }: BenchBoard, until = Number.POSITIVE_INFINITY) {
  const { timeOrigin } = await page.evaluate(() => ({ timeOrigin: performance.timeOrigin }));
  const scripts = responses.filter(
    (response) => response.url().endsWith('.js') && response.request().timing().startTime - timeOrigin < until,
  );
  const sizes = await Promise.all(scripts.map(async (script) => gzipSync(await script.body()).length));
  return sum(sizes) / 1000;
}
