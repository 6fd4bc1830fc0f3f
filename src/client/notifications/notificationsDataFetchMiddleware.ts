import type { AppMiddleware } from '../store/storeTypes.ts';
import { isNotificationsArrival } from './notificationActions.ts';
import { fetchReferencedNotificationsData } from './notificationDataFetchActions.ts';

/** Loads whom and what a new notification names, so that the panel opens complete. */
export const notificationsDataFetchMiddleware: AppMiddleware = (store) => (next) => (action) => {
  if (isNotificationsArrival(action)) void store.dispatch(fetchReferencedNotificationsData(action));
  return next(action);
};
