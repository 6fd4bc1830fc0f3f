import { difference, union } from 'es-toolkit';
import { RICH_TEXT_KEYS } from '#common/elements/elementConstants.ts';
import { getContentField, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getBoardNotificationPreference } from '#common/notifications/boardNotificationPreferenceUtils.ts';
import { ElementChangeMessage, NotificationType } from '#common/notifications/notificationConstants.ts';
import { getPersonEntries } from '#common/permissions/boardSharing.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { getTaskAssignment } from '#common/tasks/taskContent.ts';
import { propIn } from '#common/utils/immutableHelper.ts';
import type { Stores } from '../../serviceContext.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { getPermission } from '../permissions/rights.ts';
import type { Activity } from './activity.ts';
import { getNewlyMentionedIds, quoteTitle } from './mentions.ts';
import type { Draft } from './notify.ts';

export const getMemberIds = ({ elements }: Stores, boardId: string) =>
  getPersonEntries(getGoverningBoards(elements.get, boardId)).map(({ aclId }) => aclId);

/** Those with whom the board is shared, unless they have muted it, and whoever else has asked to hear of it. */
export function getFollowerIds({ elements, notifications }: Stores, boardId: string) {
  const boards = getGoverningBoards(elements.get, boardId);
  const memberIds = getPersonEntries(boards).map(({ aclId }) => aclId);
  const subscriberIds = notifications.getSubscriberIds(boards.flatMap((board) => getElementId(board) ?? []));

  function isSubscribed(userId: string) {
    const choices = notifications.getPreferences(userId);
    const getChoice = (id: string) => choices.find((choice) => choice.boardId === id)?.preferences.subscribed;
    return getBoardNotificationPreference(boards, getChoice) ?? true;
  }
  return union(memberIds, subscriberIds).filter(isSubscribed);
}

/** Answers nothing for what lies in the trash. */
export function getPresentBoardId({ elements }: Stores, id: string) {
  const row = elements.getRow(id);
  return row?.state === 'PRESENT' ? (row.boardId ?? id) : undefined;
}

function getAddedEmojiCodes(before: object, after: object, actorId: string) {
  const getCodes = (holder: object) =>
    [propIn(['content', 'reactions'], holder)]
      .flat()
      .filter((reaction) => propIn(['userId'], reaction) === actorId)
      .map((reaction) => String(propIn(['emojiCode'], reaction)))
      .filter((code) => /^[\dA-F]{2,5}(-[\dA-F]{2,5})*$/i.test(code));
  return difference(getCodes(after), getCodes(before));
}

/** What comes back by a redo or an undo has been added, not edited. */
export const getChangeMessage = (before: StoredElement | undefined) =>
  before && !isDeleted(before) ? ElementChangeMessage.UPDATED : ElementChangeMessage.CREATED;

function draftEdit(stores: Stores, { before, element, actorId, isSilent }: Activity & { kind: 'EDIT' }): Draft[] {
  const { _id, elementType } = element;
  const boardId = getPresentBoardId(stores, _id);
  // A new element names people only as the copy of another: its own are chosen after it was made.
  if (!boardId || !before) return [];

  const elementChanges = { [_id]: { elementType, message: getChangeMessage(before), modifiedBy: actorId } };
  const drafts: Draft[] = [];
  const add = (type: NotificationType, userId: string, details?: Draft['details']) =>
    drafts.push({ type, userId, elementId: boardId, actorIds: [actorId], details: { ...details, elementChanges } });

  const emojiCodes = getAddedEmojiCodes(before, element, actorId);
  if (emojiCodes.length > 0 && element.meta?.creator)
    add(NotificationType.REACTION, element.meta.creator, { emojiCodes });
  if (isSilent) return drafts;

  for (const key of RICH_TEXT_KEYS) {
    for (const userId of getNewlyMentionedIds(getContentField(before, key), getContentField(element, key)))
      add(NotificationType.MENTION, userId);
  }

  const assigneeId = getTaskAssignment(element)?.assigneeId;
  if (assigneeId && assigneeId !== getTaskAssignment(before)?.assigneeId) add(NotificationType.ASSIGNMENT, assigneeId);
  return drafts;
}

function draftComment(stores: Stores, { before, comment, actorId }: Activity & { kind: 'COMMENT' }): Draft[] {
  const { _id, threadId, text } = comment;
  const boardId = getPresentBoardId(stores, threadId);
  if (!boardId) return [];

  const named = { commentThreadIds: [threadId], commentChanges: { [_id]: {} } };
  const draft = (type: NotificationType, userId: string, details?: Draft['details']): Draft => ({
    type,
    userId,
    elementId: boardId,
    actorIds: [actorId],
    details: { ...named, ...details },
  });

  const mentionedIds = getNewlyMentionedIds(before?.text, text);
  const mentions = mentionedIds.map((userId) => draft(NotificationType.MENTION, userId));
  if (before) {
    const emojiCodes = getAddedEmojiCodes(before, comment, actorId);
    return emojiCodes.length > 0
      ? [...mentions, draft(NotificationType.REACTION, comment.userId, { emojiCodes })]
      : mentions;
  }

  const writerIds = stores.db
    .all<{ id: string }>(
      `SELECT record ->> 'userId' AS id FROM readable_comments WHERE thread_id = ? AND NOT deleted`,
      threadId,
    )
    .map(({ id }) => id);
  // Who has only the board's link hears of answers to their own comments.
  const comments = union(getMemberIds(stores, boardId), writerIds)
    .filter((userId) => !mentionedIds.includes(userId))
    .map((userId) => ({ ...draft(NotificationType.COMMENT, userId), isReply: writerIds.includes(userId) }));
  return [...mentions, ...comments];
}

function draftView({ elements, history }: Stores, { boardId, previousView, actorId }: Activity & { kind: 'VIEW' }) {
  const getAncestorIds = (userId: string) =>
    getGoverningBoards(elements.get, boardId)
      .slice(1)
      .flatMap((board) => getElementId(board) ?? [])
      .filter((id) => canRead(getPermission(elements, { userId }, id)))
      .reverse();
  return history
    .getVisits(boardId)
    .filter(({ userId, lastEdit }) => userId !== actorId && (lastEdit ?? 0) > previousView)
    .map(({ userId }) => ({
      type: NotificationType.BOARD_VIEW,
      userId,
      elementId: boardId,
      actorIds: [actorId],
      details: { ancestorIds: getAncestorIds(userId) },
    }));
}

/** Who is to hear of what. `notify` adds the words, and leaves out the actor and those who may not read the board. */
export function draftNotifications(stores: Stores, activity: Activity): Draft[] {
  switch (activity.kind) {
    case 'EDIT':
      return draftEdit(stores, activity);
    case 'COMMENT':
      return draftComment(stores, activity);
    case 'COMMENT_DELETE':
      return [];
    case 'VIEW':
      return draftView(stores, activity);
    default:
      return [
        {
          type: activity.kind,
          userId: activity.personId,
          elementId: activity.boardId,
          actorIds: [activity.actorId],
          shareActorId: activity.actorId,
          details: { elementTitle: quoteTitle(stores.elements.get(activity.boardId)) },
        },
      ];
  }
}
