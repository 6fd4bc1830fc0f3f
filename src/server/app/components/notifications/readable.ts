import { difference, mapValues, pick, uniq } from 'es-toolkit';
import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import { RICH_TEXT_KEYS } from '#common/elements/elementConstants.ts';
import { getContentField, getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { NotificationType } from '#common/notifications/notificationConstants.ts';
import { isShareNotification, type Notification } from '#common/notifications/notificationModel.ts';
import { getTaskAssignment } from '#common/tasks/taskContent.ts';
import { isStillDue } from '#common/tasks/taskReminders.ts';
import type { Stores } from '../../serviceContext.ts';
import { findReadingLinks } from '../permissions/followedLinks.ts';
import { createReader } from '../permissions/rights.ts';
import { isNamedIn, quote, quoteTitle, quoteWithMentions } from './mentions.ts';

const { COMMENT, MENTION, ASSIGNMENT, UNSHARE } = NotificationType;

type IsReadable = (elementId: string) => boolean;

export const namesSomething = ({ details }: Notification) =>
  Object.keys({ ...details?.elementChanges, ...details?.commentChanges }).length > 0;

function getNamingText({ elements }: Stores, elementId: string, userId: string) {
  const element = elements.get(elementId);
  return RICH_TEXT_KEYS.map((key) => getContentField(element, key)).find((text) => isNamedIn(text, userId));
}

/** The comments that are still there and, in a mention, still name the receiver. */
const getPresentComments = ({ comments }: Stores, { type, userId, details }: Notification, isReadable: IsReadable) =>
  Object.keys(details?.commentChanges ?? {})
    .flatMap((id) => comments.get(id) ?? [])
    .flatMap(({ comment, isDeleted }) => (!isDeleted && isReadable(comment.threadId) ? comment : []))
    .filter(({ text }) => type !== MENTION || isNamedIn(text, userId));

/** The elements that are still there, and of which it still holds what the notification says. */
function getPresentElementIds(stores: Stores, { type, userId, details }: Notification, isReadable: IsReadable) {
  const { elements } = stores;
  const dueDates = new Map(details?.reminders?.map((reminder) => [reminder.elementId, reminder]));
  function isStillSo(id: string) {
    const reminder = dueDates.get(id);
    if (reminder) return isStillDue(elements.get(id), reminder);
    if (type === ASSIGNMENT) return getTaskAssignment(elements.get(id))?.assigneeId === userId;
    return type !== MENTION || getNamingText(stores, id, userId) !== undefined;
  }
  return Object.keys(details?.elementChanges ?? {}).filter((id) => isReadable(id) && isStillSo(id));
}

/** Whoever has a hand only in what is gone is named no longer. */
function getActorIds({ type, actorIds, details }: Notification, comments: CommentRecord[], elementIds: string[]) {
  if (type === COMMENT) return uniq(comments.map(({ userId }) => userId).reverse());
  const changes = details?.elementChanges ?? {};
  const getAuthorIds = (ids: string[]) => ids.flatMap((id) => changes[id]?.modifiedBy ?? []);
  if (type === ASSIGNMENT) return uniq(getAuthorIds(elementIds).reverse());
  const goneIds = difference(getAuthorIds(Object.keys(changes)), getAuthorIds(elementIds));
  return actorIds?.filter((id) => !goneIds.includes(id));
}

function getWords(stores: Stores, { type, userId }: Notification, comments: CommentRecord[], elementIds: string[]) {
  const lastText = comments.at(-1)?.text;
  if (type === COMMENT) return { ...quoteWithMentions(lastText), commentCount: comments.length };
  if (type === MENTION) return quoteWithMentions(lastText ?? getNamingText(stores, elementIds[0] ?? '', userId));
  if (type !== ASSIGNMENT) return {};
  const quoteElement = (id: string) => ({ elementId: id, text: quote(getTextContent(stores.elements.get(id))) });
  return { assignments: elementIds.map(quoteElement).reverse() };
}

/**
 * The notification as its receiver may read it at this moment, by a link that they have followed, too. Answers nothing when
 * it has nothing else to say. Only the news that somebody has lost a board stays as it was.
 */
export function toReadable(stores: Stores, notification: Notification): Notification | undefined {
  const { elements } = stores;
  const { type, userId, elementId, details = {} } = notification;
  if (type === UNSHARE) return notification;
  const links = elements.getRow(elementId)?.state === 'PRESENT' && findReadingLinks(stores, userId, elementId);
  if (!links) return undefined;

  const { elementChanges: changes = {}, commentThreadIds = [] } = details;
  const boardIds = elements.getPresentBoardIds([...Object.keys(changes), ...commentThreadIds]);
  const reader = createReader(elements, { userId, links });
  const isReadable = (id: string) => boardIds.get(id) === elementId || reader.canRead(boardIds.get(id) ?? '');
  const comments = getPresentComments(stores, notification, isReadable);
  const elementIds = getPresentElementIds(stores, notification, isReadable);
  const isEmptied = comments.length + elementIds.length === 0 && namesSomething(notification);
  if (isEmptied && !isShareNotification(notification)) return undefined;

  const elementChanges = mapValues(pick(changes, elementIds), (change, id) =>
    isBoard(change.elementType) ? { ...change, title: quoteTitle(elements.get(id)) ?? '' } : change,
  );
  const commentIds = comments.map(({ _id }) => _id);
  return {
    ...notification,
    actorIds: getActorIds(notification, comments, elementIds),
    details: {
      ...details,
      ...getWords(stores, notification, comments, elementIds),
      elementTitle: quoteTitle(elements.get(elementId)),
      permissionId: links[0]?.id,
      elementChanges: details.elementChanges && elementChanges,
      commentChanges: details.commentChanges && pick(details.commentChanges, commentIds),
      commentThreadIds: details.commentThreadIds && uniq(comments.map(({ threadId }) => threadId)),
      reminders: details.reminders?.filter((reminder) => reminder.elementId in elementChanges),
    },
  };
}
