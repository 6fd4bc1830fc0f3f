import { readFile } from 'node:fs/promises';
import { defineBench } from '../bench.ts';
import { addNotesBoard, type BenchBoard, openBoard, openPage, signInAt } from '../board.ts';
import { standAway } from '../distance.ts';
import { measureScripts } from '../scripts.ts';
import { takeTrace } from '../trace.ts';

const ROUND_TRIP = 100;

/** Until the service worker holds the build, and the page its snapshot. */
const CACHING_TIME = 4000;

/** Without the browser's own code, which all its processes share. Linux only. */
async function measureMemory(board: BenchBoard) {
  if (process.platform !== 'linux') return undefined;
  const { processId } = await takeTrace(board);
  const status = await readFile(`/proc/${processId}/status`, 'utf8');
  return Number(/RssAnon:\s+(\d+) kB/.exec(status)?.[1]) / 1024;
}

const createOpeningBench = (size: number, lines: { near: number; far: number; memory: number }) =>
  defineBench({
    runs: 5,
    rows: {
      near: { label: 'from address to all notes in view drawn and answering', unit: 's', line: lines.near },
      far: { label: `the same with ${ROUND_TRIP} ms between browser and service`, unit: 's', line: lines.far },
      warm: { label: 'the same again, warm (cache, service worker)', unit: 's', line: 0.25 },
      scripts: { label: 'JavaScript loaded until the board answers, gzip', unit: 'kB', line: 250 },
      memory: { label: "memory of the page's process, private", unit: 'MB', line: lines.memory },
    },

    async measure({ browser, service }) {
      const board = await openBoard({ browser, service }, size);
      const figures = {
        near: board.openingTime / 1000,
        scripts: await measureScripts(board, board.openingTime),
        memory: await measureMemory(board),
      };
      await board.page.close();

      const { token, homeId } = await addNotesBoard(service, size);
      const farService = await standAway(service.origin, ROUND_TRIP);
      const context = await signInAt(browser, farService.origin, token);
      const far = (await openPage(await context.newPage(), `${farService.origin}/${homeId}`)) / 1000;
      await context.close();
      farService.close();

      const home = await signInAt(browser, service.origin, token);
      const openAgain = async () => {
        const page = await home.newPage();
        // The browser keeps compiled code from the second opening on, but has none for a tab that was never used.
        await page.goto('data:text/html,');
        const time = await openPage(page, `${service.origin}/${homeId}`);
        await page.waitForTimeout(CACHING_TIME);
        await page.close();
        return time / 1000;
      };
      await openAgain();
      await openAgain();
      const warm = await openAgain();
      return { ...figures, far, warm };
    },
  });

export default [
  createOpeningBench(1000, { near: 0.45, far: 0.75, memory: 85 }),
  createOpeningBench(5000, { near: 0.55, far: 0.85, memory: 105 }),
];
