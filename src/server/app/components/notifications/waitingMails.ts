import { uniqBy } from 'es-toolkit';
import type { Notification } from '#common/notifications/notificationModel.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { quote } from './mentions.ts';
import type { MailTopic } from './notificationStore.ts';
import { mergeNotifications, sendMail } from './notify.ts';
import { namesSomething, toReadable } from './readable.ts';

/** Whoever is there has seen it by then. */
const WAITING_TIME = 2 * MINUTE;
const MAX_QUOTES = 50;

/** The words of each comment and mention, where the application quotes only the last. */
function quoteAll({ comments, users }: ServiceContext, notifications: Notification[]) {
  const words = notifications.flatMap(({ actorIds = [], details = {} }) => {
    const commentIds = Object.keys(details.commentChanges ?? {}).slice(0, MAX_QUOTES);
    const written = commentIds.flatMap((id) => comments.get(id)?.comment ?? []);
    return written.length > 0
      ? written.map(({ userId, text }) => ({ userId, text: quote(text) }))
      : [{ userId: actorIds[0] ?? '', text: details.text }];
  });
  const isOfSeveral = uniqBy(words, ({ userId }) => userId).length > 1;
  return words
    .filter(({ text }) => text)
    .slice(0, MAX_QUOTES)
    .map(({ userId, text }) => (isOfSeveral ? `${users.get(userId)?.name?.displayName || 'Someone'}: ${text}` : text))
    .join('\n');
}

/** Mails what the receiver has not seen, and may still read. */
function mailTopic(context: ServiceContext, topic: MailTopic) {
  const { notifications } = context;
  const ids = notifications.takeForMail(topic);
  const pickUnseen = <Mark extends { seen?: number }>(marks: Record<string, Mark> = {}) =>
    Object.fromEntries(Object.entries(marks).filter(([id, { seen }]) => ids.has(id) && !seen));

  const unseen = notifications
    .getUnviewedOf(topic.userId, topic.boardId)
    .filter(({ type }) => type === topic.type)
    .map(({ details = {}, ...notification }) => ({
      ...notification,
      details: {
        ...details,
        elementChanges: pickUnseen(details.elementChanges),
        commentChanges: pickUnseen(details.commentChanges),
      },
    }))
    .filter(namesSomething)
    .flatMap((notification) => toReadable(context, notification) ?? []);
  if (unseen.length === 0) return;

  const { details, ...mailed } = unseen.reduce(mergeNotifications);
  const isReply = unseen.every((notification) => notification.isReply);
  sendMail(context, { ...mailed, isReply, details: { ...details, text: quoteAll(context, unseen) } });
}

/** One mail for each of the topics that have waited long enough. */
export const getDueMails = ({ notifications }: ServiceContext) =>
  notifications
    .getWaitingTopics(Date.now() - WAITING_TIME)
    .map((topic) => (context: ServiceContext) => mailTopic(context, topic));
