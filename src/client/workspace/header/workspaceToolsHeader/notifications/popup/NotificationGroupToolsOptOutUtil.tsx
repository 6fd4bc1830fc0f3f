import { uniq } from 'es-toolkit';
import { AnchorButton } from '../../../../../components/buttons/AnchorButton.tsx';
import type { NotificationGroupRecord } from '../../../../../notifications/notificationGroupsSelector.ts';
import {
  subscribeToBoardNotification,
  unsubscribeFromMultipleBoards,
} from '../../../../../notifications/preferences/boardNotificationPreferencesActions.ts';
import { getIsSubscribedToBoard } from '../../../../../notifications/preferences/boardNotificationPreferencesSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import { getCurrentUserId } from '../../../../../user/currentUserSelector.ts';

/** Silences the group's board, and with it the boards below it that the group also tells of. */
export function NotificationGroupToolsOptOutUtil({ group }: { group: NotificationGroupRecord }) {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const isSubscribed = useAppSelector((state) => getIsSubscribedToBoard(state, group.id));
  const boardIds = uniq([group.id, ...group.notifications.map(({ elementId }) => elementId)]);

  return (
    <div className="NotificationGroupToolsOptOutUtil group-actions">
      <AnchorButton
        onClickFn={() =>
          dispatch(
            isSubscribed
              ? unsubscribeFromMultipleBoards({ userId, boardIds })
              : subscribeToBoardNotification({ userId, boardId: group.id }),
          )
        }
      >
        {isSubscribed ? 'Mute edits' : 'Unmute edits'}
      </AnchorButton>
    </div>
  );
}
