import { getCurrentTime, MINUTE } from '#common/utils/timeUtil.ts';

/** In milliseconds: what the service's clock shows less what this computer's does. */
let offset = 0;

/** An answer tells the time to the second. Following each would let the clock jump to and fro. */
export function noteServiceTime(date: string | undefined) {
  const measured = Date.parse(date ?? '') - getCurrentTime();
  if (Math.abs(measured - offset) > MINUTE) offset = measured;
}

/** For what the service compares with its own clock. This computer's may be days ahead. */
export const getServiceTime = () => getCurrentTime() + offset;
