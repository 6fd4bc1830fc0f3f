import { readFile } from 'node:fs/promises';
import { setTimeout as sleep } from 'node:timers/promises';
import { locateBrowser } from '#chromium/locate.ts';
import { withHeadlessBrowser } from '#server/app/components/exports/headlessPage.ts';
import { defineBench } from '../bench.ts';
import { addNotesBoard, type BenchBoard, openBoard } from '../board.ts';
import { standAway } from '../distance.ts';
import { measureOpening } from '../opening.ts';
import { measureScripts } from '../scripts.ts';
import { takeTrace } from '../trace.ts';

const ROUND_TRIP = 100;

/** Time for the browser to keep the build, its compiled code and the page's snapshot, which takes two openings. */
const CACHING_TIME = 2000;

/** The page's memory without the browser's own code, which all its processes share. Linux only. */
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
      const hasSandbox = process.getuid?.() !== 0;
      return withHeadlessBrowser({ program: locateBrowser(process.env), hasSandbox }, async (plain) => {
        // This browser's own windows load for a while yet. By the time that the board is closed they have come to rest.
        const board = await openBoard({ browser, service }, size);
        const figures = {
          scripts: await measureScripts(board, board.openingTime),
          memory: await measureMemory(board),
        };
        await board.page.close();

        const { token, homeId } = await addNotesBoard(service, size);
        const farService = await standAway(service.origin, ROUND_TRIP);
        const open = ({ origin }: { origin: string }) => measureOpening(plain, `${origin}/${homeId}`, token);
        const near = await open(service);
        await sleep(CACHING_TIME);
        await open(service);
        await sleep(CACHING_TIME);
        const warm = await open(service);
        // The far page comes last: its service worker is long in fetching the build.
        const far = await open(farService);
        farService.close();
        return { ...figures, near, far, warm };
      });
    },
  });

export default [
  createOpeningBench(1000, { near: 0.45, far: 0.75, memory: 85 }),
  createOpeningBench(5000, { near: 0.55, far: 0.85, memory: 105 }),
];
