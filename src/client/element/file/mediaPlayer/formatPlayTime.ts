const HOUR_LENGTH = 3600;
const MINUTE_LENGTH = 60;

const pad = (value: number) => String(value).padStart(2, '0');

/** With as many places as the total has, so that the text keeps its width while it runs. Both in seconds. */
export function formatPlayTime(time: number, total: number) {
  const hours = Math.floor(time / HOUR_LENGTH);
  const minutes = Math.floor((time % HOUR_LENGTH) / MINUTE_LENGTH);
  const seconds = pad(Math.floor(time % MINUTE_LENGTH));
  if (total >= HOUR_LENGTH) return `${hours}:${pad(minutes)}:${seconds}`;
  return `${total >= 10 * MINUTE_LENGTH ? pad(minutes) : minutes}:${seconds}`;
}
