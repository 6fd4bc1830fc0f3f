import { readFile } from 'node:fs/promises';
import { gzipSync } from 'node:zlib';
import { maxBy, sum } from 'es-toolkit';
import type { BenchBoard } from './board.ts';

export const measureOpening = async ({ openingTime }: BenchBoard) => openingTime / 1000;

/** All that the page has fetched so far. */
export async function measureScripts({ responses }: BenchBoard) {
  const scripts = responses.filter((response) => response.url().endsWith('.js'));
  const sizes = await Promise.all(scripts.map(async (script) => gzipSync(await script.body()).length));
  return sum(sizes) / 1000;
}

/** `VmRSS` includes the browser's own code, which all its processes share; `RssAnon` does not. Linux only. */
export async function measureMemory({ browser }: BenchBoard, field: 'VmRSS' | 'RssAnon') {
  if (process.platform !== 'linux') return undefined;
  const { processInfo } = await (await browser.newBrowserCDPSession()).send('SystemInfo.getProcessInfo');
  // The browser keeps spare renderers, which have done next to nothing.
  const renderers = processInfo.filter(({ type }) => type === 'renderer');
  const status = await readFile(`/proc/${maxBy(renderers, ({ cpuTime }) => cpuTime)?.id}/status`, 'utf8');
  return Number(new RegExp(`${field}:\\s+(\\d+) kB`).exec(status)?.[1]) / 1024;
}
