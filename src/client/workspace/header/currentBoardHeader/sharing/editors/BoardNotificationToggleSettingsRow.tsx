import {
  subscribeToBoardNotification,
  unsubscribeFromBoardNotification,
} from '#client/notifications/preferences/boardNotificationPreferencesActions.ts';
import { getIsSubscribedToBoard } from '#client/notifications/preferences/boardNotificationPreferencesSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { SettingsRow } from '#client/user/account/accountModal/settingsParts/SettingsRow.tsx';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';

export function BoardNotificationToggleSettingsRow({ boardId }: { boardId: string }) {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const isSubscribed = useAppSelector((state) => getIsSubscribedToBoard(state, boardId));
  const toggle = isSubscribed ? unsubscribeFromBoardNotification : subscribeToBoardNotification;
  return (
    <SettingsRow
      className="BoardNotificationToggleSettingsRow"
      label="Notify me when someone edits this board"
      active={isSubscribed}
      onChange={() => dispatch(toggle({ userId, boardId }))}
    />
  );
}
