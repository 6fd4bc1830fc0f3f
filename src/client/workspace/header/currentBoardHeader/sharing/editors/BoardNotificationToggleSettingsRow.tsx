import {
  subscribeToBoardNotification,
  unsubscribeFromBoardNotification,
} from '../../../../../notifications/preferences/boardNotificationPreferencesActions.ts';
import { getIsSubscribedToBoard } from '../../../../../notifications/preferences/boardNotificationPreferencesSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import { SettingsRow } from '../../../../../user/account/accountModal/settingsParts/SettingsRow.tsx';
import { getCurrentUserId } from '../../../../../user/currentUserSelector.ts';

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
