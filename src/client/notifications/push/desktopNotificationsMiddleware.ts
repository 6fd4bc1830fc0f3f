import { noop } from 'es-toolkit';
import type { AppMiddleware } from '../../store/storeTypes.ts';
import { isNotificationsArrival } from '../notificationActions.ts';
import { getNotificationsSelector } from '../notificationsSelector.ts';

/** What arrives while the user is in another window or tab is told on the desktop. */
export const desktopNotificationsMiddleware: AppMiddleware = (store) => (next) => (action) => {
  if (!isNotificationsArrival(action) || document.hasFocus()) return next(action);

  // A notification also arrives when a part of it has been taken back. It then keeps its time.
  const held = getNotificationsSelector(store.getState());
  const fresh = Object.values(action.notifications).filter(
    ({ _id, timestamp, viewedTimestamp }) => !viewedTimestamp && timestamp !== held.getIn([_id, 'timestamp']),
  );
  if (fresh.length > 0) import('./announceNotifications.ts').then((m) => store.dispatch(m.announce(fresh)), noop);
  return next(action);
};
