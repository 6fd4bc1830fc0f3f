import { PUSH_REGISTER_ROUTE, PUSH_UNREGISTER_ROUTE } from '#common/api/notificationsApi.ts';
import { PUSH_NOTIFICATION_SUBSCRIPTION_TYPES } from '#common/notifications/pushNotificationConstants.ts';
import { type Fields, readFields, readText } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';

/** A browser is known by its endpoint, a phone by its token. */
function readSubscription(body: Fields) {
  const type = Object.values(PUSH_NOTIFICATION_SUBSCRIPTION_TYPES).find((each) => each === body.subscriptionType);
  const subscription = readFields(body.subscription);
  const address = readText(subscription, 'endpoint') ?? readText(body, 'deviceToken');
  if (!type || !address) throw badRequest('That is no push subscription.');
  return { type, address, record: JSON.stringify(subscription) };
}

/** A device belongs to whoever has registered it last. */
function register({ db, user, body }: UserCall) {
  const { type, address, record } = readSubscription(body);
  db.run('INSERT OR REPLACE INTO push_subscriptions VALUES (?, ?, ?, ?)', address, user._id, type, record);
  return {};
}

function unregister({ db, user, body }: UserCall) {
  db.run('DELETE FROM push_subscriptions WHERE address = ? AND user_id = ?', readSubscription(body).address, user._id);
  return {};
}

/** Subscriptions are only kept: a push message would have to pass a vendor's servers. */
export const pushRoutes: Route[] = [
  { method: 'POST', path: PUSH_REGISTER_ROUTE, handle: register },
  { method: 'POST', path: PUSH_UNREGISTER_ROUTE, handle: unregister },
];
