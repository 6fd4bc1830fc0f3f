import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getChangeGroups, getNewBoards, getSingleChangedType } from '#common/notifications/notificationChanges.ts';
import { ElementChangeMessage, NotificationType } from '#common/notifications/notificationConstants.ts';
import type { Notification, Reminder } from '#common/notifications/notificationModel.ts';
import { describeDueDate } from '#common/notifications/notificationTexts.ts';
import { getTextParts } from '#common/utils/getTextParts.ts';
import { isOverdue, isSameDay } from '#common/utils/timeUtil.ts';
import { Icon } from '../../../../components/icons/Icon.tsx';
import { getElements } from '../../../../element/selectors/elementSelector.ts';
import { useAppSelector } from '../../../../store/storeHooks.ts';
import type { NamedBoard } from './notificationEntries.ts';
import { getElementTypeIcon } from './notificationIcons.ts';

function getReminderDueDateClass({ dueDate, hasTime }: Reminder, time: number) {
  if (isOverdue(dueDate, hasTime, time)) return 'overdue';
  return isSameDay(dueDate, time) ? 'due-today' : 'due-future';
}

function NotificationMessage({ text = '', mentionRanges, commentCount = 1 }: NonNullable<Notification['details']>) {
  return (
    <div className="NotificationMessage">
      “
      {getTextParts({ text, ranges: mentionRanges }).map((part, index) => (
        <span key={index} className={part.isMatch ? 'MentionEntity' : undefined}>
          {part.text}
        </span>
      ))}
      {commentCount > 1 && '...'}”
    </div>
  );
}

function BoardTitle({ id, title }: NamedBoard) {
  return useAppSelector((state) => getTitle(getElements(state).get(id))) || title || 'Untitled board';
}

export const BoardTitleSummary = ({ boards, groupId }: { boards: NamedBoard[]; groupId?: string }) => (
  <ul className="NotificationDetails">
    {boards.map((board) => (
      <li key={board.id} className="board-title">
        {board.id === groupId ? 'This board' : <BoardTitle {...board} />}
      </li>
    ))}
  </ul>
);

const ElementChangeSummary = ({ notification }: { notification: Notification }) => (
  <ul className="NotificationDetails">
    {getChangeGroups(notification).map(({ message, elementType, text }) => (
      <li key={`${message} ${elementType}`} className="change-summary">
        <Icon name={getElementTypeIcon(elementType)} />
        <div>
          {text}
          {message === ElementChangeMessage.CREATED && isBoard(elementType) && (
            <BoardTitleSummary boards={getNewBoards(notification)} />
          )}
        </div>
      </li>
    ))}
  </ul>
);

/** What stands below an entry's statement. */
export function NotificationDetails({ notification }: { notification: Notification }) {
  const { type, timestamp, details = {} } = notification;
  const { text, assignments = [], reminders = [] } = details;
  if (text) return <NotificationMessage {...details} />;
  if (type === NotificationType.BOARD_UPDATE && getSingleChangedType(notification))
    return <BoardTitleSummary boards={getNewBoards(notification)} />;
  if (type === NotificationType.BOARD_UPDATE || type === NotificationType.SHARE_REMINDER)
    return <ElementChangeSummary notification={notification} />;

  return (
    <ul className="NotificationDetails">
      {assignments
        .filter((assignment) => assignment.text)
        .map((assignment) => (
          <li key={assignment.elementId} className="assignment">
            {assignment.text}
          </li>
        ))}
      {reminders.map((reminder) => (
        <li key={reminder.elementId}>
          <span className={`due-date ${getReminderDueDateClass(reminder, timestamp)}`}>
            {describeDueDate(reminder)}
          </span>{' '}
          {reminder.text}
        </li>
      ))}
    </ul>
  );
}
