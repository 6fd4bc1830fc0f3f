import { twoDigits } from '#common/utils/stringUtil.ts';

const HOUR_LENGTH = 3600;
const MINUTE_LENGTH = 60;

/** Writes a time, in seconds, with as many places as the total has: so the text keeps its width while it runs. */
export function formatDuration(time: number, total: number) {
  const hours = Math.floor(time / HOUR_LENGTH);
  const minutes = Math.floor((time % HOUR_LENGTH) / MINUTE_LENGTH);
  const seconds = twoDigits(Math.floor(time % MINUTE_LENGTH));
  if (total >= HOUR_LENGTH) return `${hours}:${twoDigits(minutes)}:${seconds}`;
  return `${total >= 10 * MINUTE_LENGTH ? twoDigits(minutes) : minutes}:${seconds}`;
}
