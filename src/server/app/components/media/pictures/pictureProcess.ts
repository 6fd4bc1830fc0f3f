import { SECOND } from '#common/utils/timeUtil.ts';
import { PICTURE_JOBS } from './pictureJobs.ts';
import type { PictureAnswer, PictureOrder } from './runPictureJob.ts';

/** A photograph of 100 megapixels takes a fifth of this time. What a drawing takes is up to its author. */
const TIME_LIMIT = 30 * SECOND;
const DRAWING_TIME_LIMIT = 5 * SECOND;

/** The library cannot be interrupted, so the whole process ends. */
const endIn = (time: number) => setTimeout(() => process.kill(process.pid, 'SIGKILL'), time);

async function run({ name, args }: PictureOrder): Promise<PictureAnswer> {
  const work = PICTURE_JOBS[name] as (...values: unknown[]) => Promise<unknown>;
  const limits = [endIn(TIME_LIMIT)];
  try {
    const { format } = await PICTURE_JOBS.inspectPicture(args[0]);
    if (format === 'svg') limits.push(endIn(DRAWING_TIME_LIMIT));
    return { result: await work(...args) };
  } catch (error) {
    return { error: String(error) };
  } finally {
    for (const limit of limits) clearTimeout(limit);
  }
}

process.on('message', async (order: PictureOrder) => process.send?.(await run(order)));
process.on('disconnect', () => process.kill(process.pid, 'SIGKILL'));
