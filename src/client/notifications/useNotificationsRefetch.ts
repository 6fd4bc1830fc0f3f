import { useEffect } from 'react';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import { selectIsSocketReconnected } from '../utils/socket/socketConnectionSelector.ts';
import { fetchNotifications } from './notificationActions.ts';

/** A fetch from here brings the newest page too, but as news: what happened on the board in view needs no bell. */
const BEGINNING_OF_TIME = 1;

/** What the service sent while the socket was away, however briefly, is not sent again. */
export function useNotificationsRefetch() {
  const dispatch = useAppDispatch();
  const isReconnected = useAppSelector(selectIsSocketReconnected);

  useEffect(() => {
    if (isReconnected) dispatch(fetchNotifications({ after: BEGINNING_OF_TIME })).catch(ignoreFetchFailure);
  }, [dispatch, isReconnected]);
}
