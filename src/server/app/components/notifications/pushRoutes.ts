import { PUSH_REGISTER_ROUTE, PUSH_UNREGISTER_ROUTE } from '#common/api/notificationsApi.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import type { DesktopNotification } from '#common/notifications/desktopNotification.ts';
import { PUSH_NOTIFICATION_SUBSCRIPTION_TYPES } from '#common/notifications/pushNotificationConstants.ts';
import { type Fields, readFields, readFlag, readText } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';

const SUCCESS: DesktopNotification = {
  title: APP_NAME,
  body: 'Desktop notifications are on.',
  tag: 'subscribed',
  url: '/account/notifications',
  isAwaited: true,
};

const refusal = () => badRequest('That is no push subscription.');

function readWebSubscription(fields: Fields) {
  const keys = readFields(fields.keys);
  const read = (from: Fields, key: string) => readText(from, key) ?? '';
  return {
    endpoint: read(fields, 'endpoint'),
    keys: { p256dh: read(keys, 'p256dh'), auth: read(keys, 'auth') },
  };
}

/** A browser is known by its endpoint, a phone by its token. */
function readSubscription(body: Fields) {
  const type = Object.values(PUSH_NOTIFICATION_SUBSCRIPTION_TYPES).find((each) => each === body.subscriptionType);
  const subscription = body.subscription ? readWebSubscription(readFields(body.subscription)) : undefined;
  const address = subscription?.endpoint ?? readText(body, 'deviceToken');
  if (!type || !address) throw refusal();
  return { type, address, subscription };
}

/** A device belongs to whoever has registered it last, for as long as they stay signed in there. */
async function register({ db, user, session, body, pushSender }: UserCall) {
  const { type, address, subscription } = readSubscription(body);
  if (subscription) {
    const message = await pushSender.encrypt(subscription, SUCCESS).catch(() => {
      throw refusal();
    });
    if (readFlag(body, 'showSuccessNotification')) void pushSender.post(message);
  }
  db.run(
    `INSERT OR REPLACE INTO push_subscriptions (address, user_id, type, record, session_id)
     SELECT ?, ?, ?, ?, sid FROM sessions WHERE sid = ?`,
    ...[address, user._id, type, JSON.stringify(subscription ?? {}), session.sid],
  );
  return {};
}

function unregister({ db, user, body }: UserCall) {
  db.run('DELETE FROM push_subscriptions WHERE address = ? AND user_id = ?', readSubscription(body).address, user._id);
  return {};
}

/** Phones are only kept: their push services take nothing but what an app's vendor sends. */
export const pushRoutes: Route[] = [
  { method: 'POST', path: PUSH_REGISTER_ROUTE, handle: register },
  { method: 'POST', path: PUSH_UNREGISTER_ROUTE, handle: unregister },
];
