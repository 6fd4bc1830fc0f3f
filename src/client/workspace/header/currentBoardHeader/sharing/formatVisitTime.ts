import { friendlyTimeFormatter } from '#common/utils/friendlyTimeFormatter.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';

/** The time comes from another machine's clock, and must not read as lying ahead. */
export const formatVisitTime = (time: number) =>
  friendlyTimeFormatter({
    timestamp: Math.min(time, getCurrentTime() - 1),
    lessThanMinuteMessage: 'just now',
    showSuffix: true,
  });
