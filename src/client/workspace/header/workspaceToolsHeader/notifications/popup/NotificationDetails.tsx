import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { ElementChangeMessage, NotificationType } from '#common/notifications/notificationConstants.ts';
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
import { Icon } from '../../../../../components/icons/Icon.tsx';
import { getElements } from '../../../../../element/selectors/elementSelector.ts';
import { useAppSelector } from '../../../../../store/storeHooks.ts';
import type { NamedBoard } from './notificationEntries.ts';
import { getElementTypeIcon } from './notificationIcons.ts';

type WithNotification = { notification: Notification };

function NotificationMessage({ text = '', mentionRanges, commentCount = 1 }: NonNullable<Notification['details']>) {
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

function BoardTitle({ id, title }: NamedBoard) {
  return useAppSelector((state) => getTitle(getElements(state).get(id))) || title || 'Untitled board';
}

export const ViewedBoardTitleSummary = ({ boards, groupId }: { boards: NamedBoard[]; groupId?: string }) => (
  <ul className="NotificationDetails">
    {boards.map((board) => (
      <li key={board.id} className="board-title">
        {board.id === groupId ? 'This board' : <BoardTitle {...board} />}
      </li>
    ))}
  </ul>
);

const NewBoardTitleSummary = ({ notification }: WithNotification) => (
  <ViewedBoardTitleSummary boards={getNotificationNewBoards({ notification })} />
);

const NotificationElementChangeSummary = ({ notification }: WithNotification) => (
  <ul className="NotificationDetails NotificationElementChangeSummary">
    {getElementChangeGroups({ notification }).map(({ changeType, elementType, text }) => (
      <li key={text} className="change-summary">
        <Icon name={getElementTypeIcon(elementType)} />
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

/** What stands below an entry's statement. */
export function NotificationDetails({ notification }: WithNotification) {
  const { type, details } = notification;
  if (details?.text) return <NotificationMessage {...details} />;
  switch (type) {
    case NotificationType.ASSIGNMENT:
      return <AssignmentEntries notification={notification} />;
    case NotificationType.BOARD_TASKS_REMINDER:
      return <ReminderEntries notification={notification} />;
    case NotificationType.SHARE_REMINDER:
      return <NotificationElementChangeSummary notification={notification} />;
    case NotificationType.BOARD_UPDATE:
      return getNotificationElementChangeElementTypes({ notification }).length === 1 ? (
        <NewBoardTitleSummary notification={notification} />
      ) : (
        <NotificationElementChangeSummary notification={notification} />
      );
    default:
      return null;
  }
}
