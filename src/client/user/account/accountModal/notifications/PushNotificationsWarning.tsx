/*
 * Explains why desktop notifications are off and, while the browser can still be asked, offers a
 * button to do so. The props are the result of `usePushPermission`, so the text, the busy state
 * and the request come from one source.
 */
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { NOTIFICATION_PERMISSIONS } from '#client/notifications/push/pushNotificationsConstants.ts';
import type { usePushPermission } from '#client/notifications/push/usePushPermission.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';

export function PushNotificationsWarning({ permission, isAsking, request }: ReturnType<typeof usePushPermission>) {
  // No value and a granted permission both need no notice. A denied one gets text without a
  // button, since the user has to lift the block in the browser.
  if (!permission || permission === NOTIFICATION_PERMISSIONS.granted) return null;
  return (
    <div className="PushNotificationsWarning">
      <p role="status">
        {permission === NOTIFICATION_PERMISSIONS.denied
          ? `Desktop notifications are blocked. You can allow them for ${APP_NAME} in your browser's site settings.`
          : `Desktop notifications appear while you are not looking at ${APP_NAME}.`}
      </p>
      {permission === 'default' && (
        <StyledButton className="secondary thin" busy={isAsking} onClick={request}>
          Turn on
        </StyledButton>
      )}
    </div>
  );
}
