import { useEffect, useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { NOTIFICATION_PERMISSIONS } from '#client/notifications/push/pushNotificationsConstants.ts';
import { usePushPermission } from '#client/notifications/push/usePushPermission.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import {
  getHasPushBeenSuggested,
  setPushHasBeenPermanentlyDismissed,
  setPushHasBeenSuggested,
} from './pushSuggestionService.ts';
import './PushSuggestion.scss';

const close = closePopup(PopupId.PUSH_SUGGESTION, false);

export function PushSuggestion() {
  const dispatch = useAppDispatch();
  const { permission, isAsking, request } = usePushPermission();
  const [isRepeated] = useState(getHasPushBeenSuggested);

  useEffect(() => {
    if (permission === NOTIFICATION_PERMISSIONS.default) setPushHasBeenSuggested();
    else dispatch(close);
  }, [dispatch, permission]);

  function decline() {
    if (isRepeated) setPushHasBeenPermanentlyDismissed();
    dispatch(close);
  }

  return (
    <section className="PushSuggestion" aria-label="Desktop notifications">
      <h3>Don't miss what happens</h3>
      <p>Get mentions, comments and tasks on your desktop while you are not looking at {APP_NAME}.</p>
      <footer>
        <StyledButton className="secondary thin" onClick={decline}>
          {isRepeated ? "Don't ask again" : 'Not now'}
        </StyledButton>
        <StyledButton className="primary thin" busy={isAsking} onClick={request}>
          Turn on
        </StyledButton>
      </footer>
    </section>
  );
}
