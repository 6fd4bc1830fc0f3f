import { SECOND } from '#common/utils/timeUtil.ts';
import { PICTURE_JOBS } from './pictureJobs.ts';
import type { PictureAnswer, PictureOrder } from './runPictureJob.ts';

/**
 * In ms of processor time: on a busy machine the clock would give up good pictures. The largest photographs take most of
 * the first. What a drawing takes is up to its author: a plan of 50,000 lines is drawn once in a quarter of the second.
 */
const TIME_LIMIT = 60 * SECOND;
const DRAWING_TIME_LIMIT = 20 * SECOND;
const CHECK_INTERVAL = 100;

function getProcessorTime() {
  const { user, system } = process.cpuUsage();
  return (user + system) / 1000;
}

/** Calls `onLate` once the process has worked for so long. */
function limitTime(limit: number, onLate: () => void) {
  const end = getProcessorTime() + limit;
  const timer = setInterval(() => {
    if (getProcessorTime() < end) return;
    clearInterval(timer);
    onLate();
  }, CHECK_INTERVAL);
  return timer;
}

async function isDrawing({ name, args }: PictureOrder) {
  return name === 'isHeavyPicture' || (await PICTURE_JOBS.inspectPicture(args[0])).format === 'svg';
}

/** The library cannot be interrupted. After a late answer, the whole process has to end. */
async function run(order: PictureOrder, answer: (answer: PictureAnswer) => void) {
  const { name, args } = order;
  const work = PICTURE_JOBS[name] as (...values: unknown[]) => Promise<unknown>;
  const giveUp = () =>
    answer({ ...(name === 'isHeavyPicture' ? { result: true } : { error: 'It takes too long.' }), isLast: true });
  const limits = [limitTime(TIME_LIMIT, giveUp)];
  try {
    if (await isDrawing(order)) limits.push(limitTime(DRAWING_TIME_LIMIT, giveUp));
    answer({ result: await work(...args) });
  } catch (error) {
    answer({ error: String(error) });
  } finally {
    for (const limit of limits) clearInterval(limit);
  }
}

process.on('message', (order: PictureOrder) => run(order, (answer) => process.send?.(answer)));
process.on('disconnect', () => process.kill(process.pid, 'SIGKILL'));
