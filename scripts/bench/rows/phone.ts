/*
 * Measures how a shared board of 100 notes opens on a phone with a weak connection and a slow
 * processor. The bench starts a service of its own, fills and publishes a board there, and opens
 * its link in an emulated phone. The time at which the board was shown then serves as the limit
 * for counting what had been sent.
 */
import { type Browser, devices } from '@playwright/test';
import { startTestService } from '#server/testing/testService.ts';
import { addSampleNotes } from '../../lib/sampleNotes.ts';
import { defineBench } from '../bench.ts';
import { openPage } from '../board.ts';

const NOTES = 100;

/**
 * Throughput is given in bytes per second, so 1.6 Mbit/s become 200,000; latency is in
 * milliseconds.
 */
const WEAK_LINE = { offline: false, latency: 150, downloadThroughput: 1.6e6 / 8, uploadThroughput: 1.6e6 / 8 };
const TIMES_SLOWER = 4;

/**
 * Takes out the one entry of the device that is no option of a browser context; the rest is spread
 * into newContext.
 */
const { defaultBrowserType: _, ...PHONE } = devices['Pixel 7'];

async function openPhone(browser: Browser) {
  // The service takes whoever comes through its proxy for somebody far away, whom it spares what it can.
  const context = await browser.newContext({ ...PHONE, extraHTTPHeaders: { 'X-Forwarded-For': '203.0.113.7' } });
  const page = await context.newPage();
  // Both limits have to be set before the page goes anywhere, or part of the loading would run at
  // full speed.
  const devTools = await context.newCDPSession(page);
  await devTools.send('Network.emulateNetworkConditions', WEAK_LINE);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: TIMES_SLOWER });
  return page;
}

/** When the page asked for the board, in milliseconds, and how many bytes it was sent by a time of its clock. */
function readRequests(until: number) {
  // Resource entries do not include the page's own HTML. Without a request for the board the time
  // is NaN, which the table shows as failed.
  const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
  const answered = requests.filter(({ responseEnd }) => responseEnd < until);
  return {
    asked: requests.find(({ name }) => name.includes('/api/elements/boards'))?.startTime ?? Number.NaN,
    size: answered.reduce((size, { transferSize }) => size + transferSize, 0),
  };
}

export default defineBench({
  rows: {
    asked: { label: "a friend's link on a phone, 1.6 Mbit/s and 150 ms: board asked for", unit: 's', line: 1 },
    shown: { label: 'the same: all notes in view drawn and answering', unit: 's', line: 4 },
    size: { label: 'the same: sent until then', unit: 'kB' },
  },

  async measure({ browser, service: { settings } }) {
    const service = await startTestService({ pageDir: settings.pageDir, url: 'https://boards.example.org' });
    try {
      const { userId, homeId } = await service.signUp();
      const boardId = service.seed.add('BOARD', homeId, { content: { title: 'Journey' } });
      addSampleNotes(service.stores, { boardId, userId, count: NOTES });

      const page = await openPhone(browser);
      const shown = await openPage(page, `${service.origin}/${boardId}?p=${service.seed.publish(boardId).id}`);
      const { asked, size } = await page.evaluate(readRequests, shown);
      return { asked: asked / 1000, shown: shown / 1000, size: size / 1000 };
    } finally {
      await service.close();
    }
  },
});
