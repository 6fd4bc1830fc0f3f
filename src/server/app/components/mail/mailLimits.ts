import { HOUR } from '#common/utils/timeUtil.ts';
import { getNetwork } from '../../http/callerAddress.ts';
import { tooManyRequests } from '../../http/refusals.ts';

/** In an hour. A whole team or class may have one network address, and invite each other on its first day. */
const MAX_FROM_NETWORK = 300;
const MAX_IN_ALL = 1000;
/** To one person, about what others have done. Whatever is not mailed stands in the application, too. */
const MAX_NEWS = 60;

/** Answers a function that says whether so many more fit into this hour, and then counts them. */
function createHourlyLimit(max: number) {
  const counts = new Map<string, number>();
  let hour = 0;

  return (key: string, count: number) => {
    const now = Math.floor(Date.now() / HOUR);
    if (now !== hour) counts.clear();
    hour = now;
    const total = (counts.get(key) ?? 0) + count;
    if (total > max) return false;
    counts.set(key, total);
    return true;
  };
}

/** Keeps strangers from using the service to flood others with mails. */
export function createMailLimits() {
  const fitsNetwork = createHourlyLimit(MAX_FROM_NETWORK);
  const fitsInAll = createHourlyLimit(MAX_IN_ALL);
  const fitsResets = createHourlyLimit(MAX_FROM_NETWORK);
  const fitsNews = createHourlyLimit(MAX_NEWS);

  /** For mails to addresses that their sender chooses. */
  const takeRoom = (ip?: string, count = 1) => fitsNetwork(getNetwork(ip), count) && fitsInAll('', count);

  return {
    takeRoom,

    requireRoom(ip?: string, count?: number) {
      if (!takeRoom(ip, count)) throw tooManyRequests('Too many emails were asked for. Please try again in an hour.');
    },

    /**
     * Reset links go to accounts alone, once a minute to each. They have no limit in all, or one stranger could keep
     * everybody from theirs.
     */
    takeRoomForReset: (ip?: string) => fitsResets(getNetwork(ip), 1),

    /** Anybody can share a board with somebody and then comment on it without end. */
    takeRoomForNews: (userId: string) => fitsNews(userId, 1),
  };
}
