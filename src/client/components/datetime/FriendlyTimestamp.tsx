import { useEffect, useState } from 'react';
import { friendlyTimeFormatter } from '#common/utils/friendlyTimeFormatter.ts';
import { getCurrentTime, MINUTE } from '#common/utils/timeUtil.ts';

type FriendlyTimestampProps = { timestamp: number; showSuffix?: boolean; lessThanMinuteMessage?: string };

/** A past time, told from now. One that a fast clock has put into the future counts as just past. */
export function FriendlyTimestamp({ timestamp, ...options }: FriendlyTimestampProps) {
  const [now, setNow] = useState(getCurrentTime);

  useEffect(() => {
    const timer = setInterval(() => setNow(getCurrentTime()), MINUTE);
    return () => clearInterval(timer);
  }, []);

  const date = new Date(timestamp);
  return (
    <time className="FriendlyTimestamp" dateTime={date.toJSON()} title={date.toLocaleString()}>
      {friendlyTimeFormatter({ ...options, timestamp, fromTimestamp: Math.max(now, timestamp + 1) })}
    </time>
  );
}
