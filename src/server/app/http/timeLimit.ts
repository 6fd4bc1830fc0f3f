import type { IncomingMessage } from 'node:http';
import { MINUTE } from '#common/utils/timeUtil.ts';

/** In bytes a millisecond. A telephone line in the country is a little faster. */
const SLOWEST_LINE = 5;
const LONGEST_TIMER = 2 ** 31 - 1;

/** The time that a body of so many bytes takes on a slow line. */
export const getSendingTime = (length: number) => Math.min(MINUTE + length / SLOWEST_LINE, LONGEST_TIMER);

const timers = new WeakMap<IncomingMessage, NodeJS.Timeout>();

/** Ends a request that has not come whole within the time that its body may take. The last call for a request counts. */
export function endWhenLate(request: IncomingMessage, length: number) {
  if (!timers.has(request)) request.once('close', () => clearTimeout(timers.get(request)));
  clearTimeout(timers.get(request));
  const timer = setTimeout(() => request.complete || request.destroy(), getSendingTime(length));
  timers.set(request, timer.unref());
}
