import { HOUR } from '#common/utils/timeUtil.ts';
import { getNetwork } from '../../http/callerAddress.ts';
import { tooManyRequests } from '../../http/refusals.ts';
import { createRateLimit } from '../../usage.ts';

/** In an hour. A whole team or class may have one network address, and invite each other on its first day. */
const MAX_FROM_NETWORK = 300;
const MAX_IN_ALL = 700;
/** Kept for networks that have sent little: whoever has many accounts would else keep everybody from sending. */
const MAX_RESERVED = 300;
const LITTLE = 30;
/** To one person, about what others have done. Whatever is not mailed stands in the application, too. */
const MAX_NEWS = 60;
/** To one person, about to-dos that one person has changed last. */
const MAX_REMINDERS = 60;

/** Keeps strangers from using the service to flood others with mails. */
export function createMailLimits() {
  const fromNetwork = createRateLimit(MAX_FROM_NETWORK, HOUR);
  const inAll = createRateLimit(MAX_IN_ALL, HOUR);
  const reserved = createRateLimit(MAX_RESERVED, HOUR);
  const resets = createRateLimit(MAX_FROM_NETWORK, HOUR);
  const news = createRateLimit(MAX_NEWS, HOUR);
  const reminders = createRateLimit(MAX_REMINDERS, HOUR);

  /** For mails to addresses that their sender chooses. */
  function takeRoom(ip?: string, count = 1) {
    const network = getNetwork(ip);
    const hasSentLittle = fromNetwork.getUsed(network) + count <= LITTLE;
    if (!fromNetwork.takeRoom(network, count)) return false;
    return inAll.takeRoom('', count) || (hasSentLittle && reserved.takeRoom('', count));
  }

  return {
    takeRoom,

    requireRoom(ip?: string, count?: number) {
      if (!takeRoom(ip, count)) throw tooManyRequests('Too many emails were asked for. Please try again in an hour.');
    },

    /**
     * Reset links go to accounts alone, and only so many to each. They have no limit in all, or one stranger could keep
     * everybody from theirs.
     */
    takeRoomForReset: (ip?: string) => resets.takeRoom(getNetwork(ip)),

    /** Anybody can share a board with somebody and then comment on it without end. */
    takeRoomForNews: (userId: string) => news.takeRoom(userId),

    /** Neither news nor the to-dos of others keep somebody from being reminded of their own. */
    takeRoomForReminder: (userId: string, editorId: string) => reminders.takeRoom(`${userId} ${editorId}`),
  };
}
