import type { BenchBoard } from './board.ts';
import { takeTrace } from './trace.ts';

const FRAMES = 60;

// All times are by the thread's own clock, so that other programs on the machine count as little as possible.

export async function getMainThreadTime({ devTools }: BenchBoard) {
  const { metrics } = await devTools.send('Performance.getMetrics');
  const read = (name: string) => metrics.find((metric) => metric.name === name)?.value ?? 0;
  return (read('TaskDuration') - read('DevToolsCommandDuration')) * 1000;
}

/** All work of the page's main thread, painting included, in milliseconds. */
export async function measureWork(board: BenchBoard, step: () => Promise<unknown>) {
  const before = await getMainThreadTime(board);
  await step();
  return (await getMainThreadTime(board)) - before;
}

/** The thread's work for one step of input and the frame that shows it, in milliseconds. */
export async function measureFrames(board: BenchBoard, step: (frame: number) => Promise<void>) {
  const work = await measureWork(board, async () => {
    for (let frame = 1; frame <= FRAMES; frame++) {
      await step(frame);
      await board.page.evaluate(() => new Promise(requestAnimationFrame));
    }
  });
  return work / FRAMES;
}

/** The longest time, in milliseconds, for which the page could not answer because of its own work. */
export async function measureLongestTask(board: BenchBoard, step: () => Promise<unknown>) {
  const { events, processId } = await takeTrace(board, step);
  const thread = events.find(({ pid, args }) => pid === processId && args?.name === 'CrRendererMain');
  const tasks = events.filter(({ name, pid, tid }) => name === 'RunTask' && pid === processId && tid === thread?.tid);
  if (tasks.length === 0) throw new Error("The trace does not hold the page's tasks.");
  return tasks.reduce((longest, { tdur = 0 }) => Math.max(longest, tdur), 0) / 1000;
}
