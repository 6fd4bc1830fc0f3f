import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { DAY, HOUR, SECOND } from '#common/utils/timeUtil.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import type { Activity } from './activity.ts';
import { getDigestReceiverIds, sendDueDigest } from './digest.ts';
import { draftNotifications } from './drafts.ts';
import { getBoardIdsWithLosses, withdrawGoneSubjects } from './goneSubjects.ts';
import { type Draft, notify } from './notify.ts';
import { takeDueReminders } from './reminders.ts';
import { getDueShareReminders } from './shareReminders.ts';

const ROUND_TIME = 10 * SECOND;
const ROUNDS_PER_HOUR = HOUR / ROUND_TIME;
/** Long enough for the write to be answered first. */
const DRAFT_DELAY = 200;

/** The same for seen and unseen ones: a share that outlived its reminder would be reminded of again. */
const KEEPING_TIME = 365 * DAY;

const COLLECTED_TYPES: NotificationType[] = [NotificationType.BOARD_UPDATE, NotificationType.BOARD_TASKS_UPDATE];

/** Turns activity into notifications, apart from the writes that cause it. Answers the function that stops it. */
export function startNotifier(context: ServiceContext) {
  const pending: Activity[] = [];
  const collected = new Map<string, Draft>();
  let draftTimer: NodeJS.Timeout | undefined;
  let round = 0;

  function attempt(work: () => void) {
    try {
      context.db.transaction(work);
    } catch (error) {
      console.error('Notifications could not be made:', error);
    }
  }

  function collect(draft: Draft) {
    const key = [draft.type, draft.userId, draft.elementId, draft.actorIds].join();
    const elementChanges = { ...draft.details?.elementChanges, ...collected.get(key)?.details?.elementChanges };
    collected.set(key, { ...draft, details: { elementChanges } });
  }

  function draftPending() {
    clearTimeout(draftTimer);
    draftTimer = undefined;
    const activities = pending.splice(0);
    attempt(() => {
      const boardIds = activities.flatMap((activity) => getBoardIdsWithLosses(context, activity));
      if (boardIds.length > 0) withdrawGoneSubjects(context, boardIds);
    });
    for (const activity of activities) {
      attempt(() => {
        for (const draft of draftNotifications(context, activity)) {
          if (COLLECTED_TYPES.includes(draft.type)) collect(draft);
          else notify(context, draft);
        }
      });
    }
  }

  function endRound() {
    draftPending();
    for (const draft of collected.values()) attempt(() => notify(context, draft));
    collected.clear();
    attempt(() => {
      for (const draft of takeDueReminders(context)) notify(context, draft);
    });
    if (round++ % ROUNDS_PER_HOUR === 0) endHour();
  }

  function endHour() {
    attempt(() => context.notifications.removeOlderThan(Date.now() - KEEPING_TIME));
    attempt(() => {
      for (const draft of getDueShareReminders(context)) notify(context, draft);
    });
    attempt(() => {
      for (const userId of getDigestReceiverIds(context)) attempt(() => sendDueDigest(context, userId));
    });
  }

  function handleActivity(activity: Activity) {
    pending.push(activity);
    draftTimer ??= setTimeout(draftPending, DRAFT_DELAY);
  }

  context.activity.on('activity', handleActivity);
  const roundTimer = setInterval(endRound, ROUND_TIME);

  return () => {
    context.activity.off('activity', handleActivity);
    clearInterval(roundTimer);
    endRound();
  };
}
