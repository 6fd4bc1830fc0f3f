import { SECOND } from '../utils/timeUtil.ts';
import type { Notification } from './notificationModel.ts';

const PAUSE = 10 * SECOND;

/** The thread of which the notification speaks last, or the element; none when it is about a whole board. */
const getSubjectId = ({ details = {} }: Notification) =>
  details.commentThreadIds?.at(-1) ?? Object.keys(details.elementChanges ?? {}).at(-1);

/**
 * Keeps the notices of one kind apart that one person gets of one thread or element: no comment takes the place of a mention.
 * The first is told at once, and of those that come within ten seconds of it only the latest, when they are over.
 */
export function spaceNotices() {
  const pauses = new Map<string, { timer: ReturnType<typeof setTimeout>; tellLatest?: () => void }>();

  function begin(key: string, tell: () => void) {
    const timer = setTimeout(() => {
      const { tellLatest } = pauses.get(key) ?? {};
      pauses.delete(key);
      if (tellLatest) begin(key, tellLatest);
    }, PAUSE);
    pauses.set(key, { timer });
    tell();
  }

  return {
    add(notification: Notification, tell: () => void) {
      const subjectId = getSubjectId(notification);
      if (!subjectId) return tell();
      const key = `${notification.userId} ${notification.type} ${subjectId}`;
      const pause = pauses.get(key);
      if (pause) pause.tellLatest = tell;
      else begin(key, tell);
    },

    end() {
      for (const { timer } of pauses.values()) clearTimeout(timer);
    },
  };
}
