/*
 * Offers a small menu on a notification group for turning edit notifications on or off. The state
 * shown is that of the group's own board, and it decides both the label and the action. One popup
 * id, derived from the group, links the button, the popup and the open state.
 */
import { uniq } from 'es-toolkit';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupToolButton } from '#client/components/popupPanel/PopupToolButton.tsx';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { TooltipAlignment } from '#client/components/tooltips/tooltipConstants.ts';
import type { NotificationGroupRecord } from '#client/notifications/notificationGroupsSelector.ts';
import {
  subscribeToBoardNotification,
  unsubscribeFromMultipleBoards,
} from '#client/notifications/preferences/boardNotificationPreferencesActions.ts';
import { getIsSubscribedToBoard } from '#client/notifications/preferences/boardNotificationPreferencesSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { classNames } from '#client/utils/classNames.ts';
import { SharingPopup } from '#client/workspace/header/currentBoardHeader/sharing/SharingPopup.tsx';

/**
 * Built from the notification ids, so notifications a and b give "opt-out-a-b". The id changes
 * when the group gains or loses a notification.
 */
const getGroupPopupId = ({ notifications }: NotificationGroupRecord) =>
  `opt-out-${notifications.map(({ _id }) => _id).join('-')}`;

/** Silences the group's board, and with it the boards below it that the group also tells of. */
export function NotificationGroupToolsOptOutUtil({ group }: { group: NotificationGroupRecord }) {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  // Only the group's board is asked about; the other boards in boardIds do not affect the label.
  const isSubscribed = useAppSelector((state) => getIsSubscribedToBoard(state, group.id));
  const popupId = getGroupPopupId(group);
  const isOpen = useAppSelector(popupOpenSelector(popupId));
  // The group's id comes first and is included even if no notification is about it. Group 1 with
  // notifications on 1, 2 and 2 gives [1, 2].
  const boardIds = uniq([group.id, ...group.notifications.map(({ elementId }) => elementId)]);

  // Turning off covers all of boardIds, turning on only the group's own board.
  function toggleSubscription() {
    dispatch(closePopup(popupId, false));
    dispatch(
      isSubscribed
        ? unsubscribeFromMultipleBoards({ userId, boardIds })
        : subscribeToBoardNotification({ userId, boardId: group.id }),
    );
  }

  // While the popup is open, the force-show class is set on the element that holds its button.
  return (
    <div
      id={popupId}
      className={classNames('NotificationGroupToolsOptOutUtil group-actions', { 'force-show': isOpen })}
    >
      <PopupToolButton popupId={popupId} title="More" icon={<Icon name="more-ellipsis" />} />
      <SharingPopup popupId={popupId} className="OptOutPopup" alignment={TooltipAlignment.END}>
        <Button className="choice" onClick={toggleSubscription}>
          {isSubscribed ? 'Stop notifying me of edits to this board' : 'Notify me of edits to this board'}
        </Button>
      </SharingPopup>
    </div>
  );
}
