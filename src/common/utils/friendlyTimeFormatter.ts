import { formatDate } from './formatDate.ts';
import { humanTime } from './humanTime.ts';
import { getCurrentTime, MINUTE, SECOND, WEEK } from './timeUtil.ts';

type FriendlyTimeOptions = {
  timestamp: number;
  fromTimestamp?: number;
  lessThanMinuteMessage?: string;
  showSuffix?: boolean;
};

export function friendlyTimeFormatter({
  timestamp,
  fromTimestamp = getCurrentTime(),
  lessThanMinuteMessage = 'A few seconds ago',
  showSuffix,
}: FriendlyTimeOptions): string {
  const age = fromTimestamp - timestamp;
  if (age > 0 && age < MINUTE) return lessThanMinuteMessage;
  if (Math.abs(age) > 4 * WEEK) return formatDate(timestamp, 'd mmm yyyy');
  return humanTime(age / SECOND, showSuffix);
}
