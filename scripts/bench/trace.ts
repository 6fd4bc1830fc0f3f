import type { BenchBoard } from './board.ts';

type TraceEvent = {
  name: string;
  pid: number;
  tid: number;
  /** In microseconds of the thread's clock. */
  tdur?: number;
  args?: { name?: string; data?: { frames?: { url: string; processId: number }[] } };
};

/** What the browser does during the step, and the process that draws the page: only the head of a trace names it. */
export async function takeTrace({ browser, page }: BenchBoard, step?: () => Promise<unknown>) {
  await browser.startTracing(page, { categories: ['-*', 'disabled-by-default-devtools.timeline'] });
  await step?.();
  const { traceEvents: events }: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser.stopTracing()));
  const frame = events.flatMap(({ args }) => args?.data?.frames ?? []).find(({ url }) => url === page.url());
  if (!frame) throw new Error("The trace does not name the page's process.");
  return { events, processId: frame.processId };
}
