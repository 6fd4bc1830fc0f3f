import { memoize } from 'es-toolkit';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { spaceNotices } from '#common/notifications/spaceNotices.ts';
import { DAY, HOUR, SECOND } from '#common/utils/timeUtil.ts';
import { attempt } from '../../backgroundWork.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import type { Activity } from './activity.ts';
import { createBoardNews, findChange } from './boardNews.ts';
import { getDigestReceiverIds, sendDueDigest } from './digest.ts';
import { draftNotifications } from './drafts.ts';
import { findLoss, withdrawGoneSubjects } from './goneSubjects.ts';
import { notify, push } from './notify.ts';
import { takeDueReminders } from './reminders.ts';
import { getDueShareReminders } from './shareReminders.ts';
import { getDueMails } from './waitingMails.ts';

const ROUND_TIME = 10 * SECOND;
const ROUNDS_PER_HOUR = HOUR / ROUND_TIME;
/** Long enough for the write to be answered first. */
const DRAFT_DELAY = 200;
/** In ms. */
const SLICE_TIME = 10;
/** Others get their turn between slices of a large edit. */
const SLICE_SIZE = 50;

/** Notifications last as long when seen: a share that outlived its reminder would be reminded of again. */
const KEEPING_TIME = 365 * DAY;

/** Turns activity into notifications, apart from the writes that cause it. Answers the function that stops it. */
export function startNotifier(context: ServiceContext) {
  const pending: Activity[] = [];
  const news = createBoardNews();
  /** What is to be told, by notification or by mail. */
  const untold: ((context: ServiceContext) => void)[] = [];
  let draftTimer: NodeJS.Timeout | undefined;
  let telling: NodeJS.Immediate | undefined;
  let round = 0;

  const tryAll = (work: () => void) => attempt('Notifications could not be made', () => context.db.transaction(work));

  const pushes = spaceNotices();
  const pushInTime = (notification: Notification) =>
    pushes.add(notification, () => tryAll(() => push(context, notification)));

  function draftPending() {
    clearTimeout(draftTimer);
    const activities = pending.splice(0, SLICE_SIZE);
    draftTimer = pending.length > 0 ? setTimeout(draftPending) : undefined;
    tryAll(() => {
      const losses = activities.flatMap((activity) => findLoss(context, activity) ?? []);
      if (losses.length > 0) withdrawGoneSubjects(context, losses);
    });
    for (const activity of activities) {
      tryAll(() => {
        for (const draft of draftNotifications(context, activity))
          untold.push((held) => notify(held, draft, pushInTime));
        const change = findChange(context, activity);
        if (change) news.add(change);
      });
    }
    tellDrafts();
  }

  /** A board can have a hundred followers, so edits and requests get their turn in between. */
  function tellDrafts(sliceTime = SLICE_TIME) {
    clearImmediate(telling);
    if (untold.length === 0) return;
    const sliceEnd = performance.now() + sliceTime;
    // Most drafts name the same elements, and nothing changes these within a slice.
    const { get, getRow } = context.elements;
    const elements = { ...context.elements, get: memoize(get), getRow: memoize(getRow) };
    tryAll(() => {
      while (untold.length > 0 && performance.now() < sliceEnd) {
        const tell = untold.shift();
        tryAll(() => tell?.({ ...context, elements }));
      }
    });
    telling = setImmediate(tellDrafts);
  }

  function endRound(sliceTime?: number) {
    draftPending();
    tryAll(() => {
      for (const write of news.take(context))
        untold.push((held) => {
          const draft = write();
          if (draft) notify(held, draft, pushInTime);
        });
      untold.push(...getDueMails(context));
    });
    tellDrafts(sliceTime);
    tryAll(() => {
      for (const draft of takeDueReminders(context)) tryAll(() => notify(context, draft, pushInTime));
    });
    if (round++ % ROUNDS_PER_HOUR === 0) endHour();
  }

  function endHour() {
    tryAll(() => context.notifications.removeOlderThan(Date.now() - KEEPING_TIME));
    tryAll(() => {
      for (const draft of getDueShareReminders(context)) tryAll(() => notify(context, draft, pushInTime));
    });
    tryAll(() => {
      for (const userId of getDigestReceiverIds(context)) tryAll(() => sendDueDigest(context, userId));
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
    while (pending.length > 0) draftPending();
    endRound(Number.POSITIVE_INFINITY);
    pushes.end();
  };
}
