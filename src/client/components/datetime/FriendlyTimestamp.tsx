import { useEffect, useState } from 'react';
import { friendlyTimeFormatter } from '#common/utils/friendlyTimeFormatter.ts';
import { getCurrentTime, MINUTE } from '#common/utils/timeUtil.ts';

/** A past time, told from now. One that a fast clock has put into the future counts as just past. */
export function FriendlyTimestamp({ timestamp, showSuffix }: { timestamp: number; showSuffix?: boolean }) {
  const [now, setNow] = useState(getCurrentTime);

  useEffect(() => {
    const timer = setInterval(() => setNow(getCurrentTime()), MINUTE);
    return () => clearInterval(timer);
  }, []);

  const date = new Date(timestamp);
  return (
    <time className="FriendlyTimestamp" dateTime={date.toJSON()} title={date.toLocaleString()}>
      {friendlyTimeFormatter({ timestamp, showSuffix, fromTimestamp: Math.max(now, timestamp + 1) })}
    </time>
  );
}
