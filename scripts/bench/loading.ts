import { readFile } from 'node:fs/promises';
import { gzipSync } from 'node:zlib';
import { sum } from 'es-toolkit';
import type { BenchBoard } from './board.ts';

export const measureOpening = async ({ openingTime }: BenchBoard) => openingTime / 1000;

/** All that the page has fetched so far. */
export async function measureScripts({ responses }: BenchBoard) {
  const scripts = responses.filter((response) => response.url().endsWith('.js'));
  const sizes = await Promise.all(scripts.map(async (script) => gzipSync(await script.body()).length));
  return sum(sizes) / 1000;
}

type TraceEvent = { args?: { data?: { frames?: { url: string; processId: number }[] } } };

/** The browser runs several renderers, and only the head of a trace says which of them draws a page. */
async function findProcessId({ browser, page }: BenchBoard) {
  await browser.startTracing(page, { categories: ['-*', 'disabled-by-default-devtools.timeline'] });
  const { traceEvents }: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser.stopTracing()));
  const frame = traceEvents.flatMap(({ args }) => args?.data?.frames ?? []).find(({ url }) => url === page.url());
  if (!frame) throw new Error("The trace does not name the page's process.");
  return frame.processId;
}

/** `VmRSS` includes the browser's own code, which all its processes share; `RssAnon` does not. Linux only. */
export async function measureMemory(board: BenchBoard, field: 'VmRSS' | 'RssAnon') {
  if (process.platform !== 'linux') return undefined;
  const status = await readFile(`/proc/${await findProcessId(board)}/status`, 'utf8');
  return Number(new RegExp(`${field}:\\s+(\\d+) kB`).exec(status)?.[1]) / 1024;
}
