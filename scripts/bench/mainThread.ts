import type { BenchBoard } from './board.ts';

const FRAMES = 60;

/** In milliseconds, since the page was opened. */
export async function getMainThreadTime({ devTools }: BenchBoard) {
  const { metrics } = await devTools.send('Performance.getMetrics');
  const read = (name: string) => metrics.find((metric) => metric.name === name)?.value ?? 0;
  return (read('TaskDuration') - read('DevToolsCommandDuration')) * 1000;
}

/** All work of the page's main thread, painting included, for one step of input and the frame that shows it. */
export async function measureFrames(board: BenchBoard, step: (frame: number) => Promise<void>) {
  const before = await getMainThreadTime(board);
  for (let frame = 1; frame <= FRAMES; frame++) {
    await step(frame);
    await board.page.evaluate(() => new Promise(requestAnimationFrame));
  }
  return ((await getMainThreadTime(board)) - before) / FRAMES;
}
