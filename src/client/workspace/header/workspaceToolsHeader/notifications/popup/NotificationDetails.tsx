/*
 * Decides what each kind of notification shows beyond its statement: an icon and a component for
 * the details below. VIEWS ties the two to the type, and getNotificationView looks them up. The
 * detail components share one prop, the notification, and read its optional details, so they can
 * stand in the same table. Some build on others: an update shows either the new boards or the full
 * list of changes, and that list nests the new boards under its own row.
 */
import type { ComponentType } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { ElementChangeMessage, type NotificationType } from '#common/notifications/notificationConstants.ts';
import {
  getElementChangeGroups,
  getNotificationElementChangeElementTypes,
  getNotificationNewBoards,
} from '#common/notifications/notificationEntryElementChangeUtils.ts';
import type { Notification } from '#common/notifications/notificationModel.ts';
import {
  getNotificationReminderDueDateText,
  getReminderDueDateClass,
} from '#common/notifications/notificationReminderUtils.ts';
import { getTextParts } from '#common/utils/getTextParts.ts';
import type { NamedBoard } from './notificationEntries.ts';
import { getElementTypeIcon } from './notificationIcons.ts';

type WithNotification = { notification: Notification };

/**
 * Quotes the text, with mentions in spans of their own. A missing commentCount counts as 1; with
 * 3, an ellipsis before the closing quote tells that there were more comments than the one shown.
 */
function NotificationMessage({ notification }: WithNotification) {
  const { text, mentionRanges, commentCount = 1 } = notification.details ?? {};
  if (!text) return null;
  return (
    <div className="NotificationMessage">
      "
      {getTextParts({ text, ranges: mentionRanges }).map((part, index) => (
        <span key={index} className={part.isMatch ? 'MentionEntity' : undefined}>
          {part.text}
        </span>
      ))}
      {commentCount > 1 && '...'}"
    </div>
  );
}

/**
 * The title in the store wins, so a renamed board appears under its present name; the recorded one
 * serves for boards that are not loaded.
 */
function BoardTitle({ id, title }: NamedBoard) {
  return useAppSelector((state) => getTitle(getElements(state).get(id))) || title || 'Untitled board';
}

/**
 * The board whose id equals groupId reads "This board", because the head of the group already
 * names it. Without a groupId each board is named by its title. Ids serve as keys, so a board may
 * occur only once in the list.
 */
export const ViewedBoardTitleSummary = ({ boards, groupId }: { boards: NamedBoard[]; groupId?: string }) => (
  <ul className="NotificationDetails">
    {boards.map((board) => (
      <li key={board.id} className="board-title">
        {board.id === groupId ? 'This board' : <BoardTitle {...board} />}
      </li>
    ))}
  </ul>
);

/**
 * Passes no groupId, so a new board is shown by title even if it is the group's own.
 */
const NewBoardTitleSummary = ({ notification }: WithNotification) => (
  <ViewedBoardTitleSummary boards={getNotificationNewBoards({ notification })} />
);

/**
 * The text is the key of a row, so two change groups of one notification must not read the same.
 * Titles of new boards go under the row that tells of created boards, and under no other.
 */
const NotificationElementChangeSummary = ({ notification }: WithNotification) => (
  <ul className="NotificationDetails NotificationElementChangeSummary">
    {getElementChangeGroups({ notification }).map(({ changeType, elementType, text }) => (
      <li key={text} className="change-summary">
        <span className="type-icon">
          <Icon name={getElementTypeIcon(elementType)} />
        </span>
        <div className="change-details">
          {text}
          {changeType === ElementChangeMessage.CREATED && isBoard(elementType) && (
            <NewBoardTitleSummary notification={notification} />
          )}
        </div>
      </li>
    ))}
  </ul>
);

/**
 * Assignments without text are left out, as they would give blank rows.
 */
const AssignmentEntries = ({ notification }: WithNotification) => (
  <ul className="NotificationDetails">
    {notification.details?.assignments
      ?.filter(({ text }) => text)
      .map(({ elementId, text }) => (
        <li key={elementId} className="assignment">
          {text}
        </li>
      ))}
  </ul>
);

/**
 * The class of the due date is worked out from the reminder and its notification together, whereas
 * the text needs the reminder alone.
 */
const ReminderEntries = ({ notification }: WithNotification) => (
  <ul className="NotificationDetails ReminderEntries">
    {notification.details?.reminders?.map((reminder) => (
      <li key={reminder.elementId} className="ReminderEntry">
        <span className={`due-date ${getReminderDueDateClass({ reminder, notification })}`}>
          {getNotificationReminderDueDateText(reminder)}
        </span>{' '}
        {reminder.text}
      </li>
    ))}
  </ul>
);

/**
 * With exactly one element type, only the titles of new boards are added below. Two types, say
 * IMAGE and LINK, get a row for each change group; so does a notification for which no types are
 * found.
 */
const UpdateSummary = ({ notification }: WithNotification) =>
  getNotificationElementChangeElementTypes({ notification }).length === 1 ? (
    <NewBoardTitleSummary notification={notification} />
  ) : (
    <NotificationElementChangeSummary notification={notification} />
  );

/**
 * VIEWS is a Record over NotificationType, so a new kind does not compile until it has a view or
 * an explicit null. A null view drops the entry, while a null Details keeps the entry and shows
 * just its statement.
 */
type NotificationView = {
  /** Lies over the pictures of the actors; null for that of the elements that were changed, if they are all of one type. */
  icon: IconName | null;
  /** What stands below the statement; null if that says all. */
  Details: ComponentType<WithNotification> | null;
};

/** How the panel shows each kind; null for what has no entry, because the head of its group says all. */
const VIEWS: Record<NotificationType, NotificationView | null> = {
  COMMENT: { icon: 'notification-comment', Details: NotificationMessage },
  MENTION: { icon: 'notification-mention', Details: NotificationMessage },
  ASSIGNMENT: { icon: 'notification-task-update', Details: AssignmentEntries },
  REACTION: { icon: 'notification-reaction', Details: null },
  SHARE: { icon: 'notification-share', Details: null },
  SHARE_REMINDER: { icon: 'notification-share', Details: NotificationElementChangeSummary },
  UNSHARE: { icon: 'notification-unshare', Details: null },
  BOARD_VIEW: { icon: 'notification-viewed', Details: null },
  BOARD_UPDATE: { icon: null, Details: UpdateSummary },
  BOARD_TASKS_UPDATE: { icon: 'notification-task-update', Details: null },
  BOARD_TASKS_REMINDER: { icon: null, Details: ReminderEntries },
  NEW_TEMPLATE: null,
};

/** Answers nothing for a kind that is newer than this window, either. */
export const getNotificationView = ({ type }: Notification): NotificationView | null | undefined => VIEWS[type];
