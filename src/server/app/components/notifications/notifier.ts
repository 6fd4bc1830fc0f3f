import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import type { Activity } from './activity.ts';
import { draftNotifications } from './drafts.ts';
import { type Draft, notify } from './notify.ts';
import { takeDueReminders } from './reminders.ts';

const ROUND_TIME = 10 * SECOND;
/** Long enough for the write to be answered first. */
const DRAFT_DELAY = 200;

const COLLECTED_TYPES: NotificationType[] = [NotificationType.BOARD_UPDATE, NotificationType.BOARD_TASKS_UPDATE];

/** Turns activity into notifications, apart from the writes that cause it. Answers the function that stops it. */
export function startNotifier(context: ServiceContext) {
  const pending: Activity[] = [];
  const collected = new Map<string, Draft>();
  let draftTimer: NodeJS.Timeout | undefined;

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
    for (const activity of pending.splice(0)) {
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
