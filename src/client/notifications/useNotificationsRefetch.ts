import { useEffect, useState } from 'react';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { useAppSelector, useAppStore } from '../store/storeHooks.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import {
  selectIsSocketConnected,
  selectIsSocketReconnected,
  selectSocketConnectionTime,
  selectSocketInterruptionTime,
} from '../utils/socket/socketConnectionSelector.ts';
import { fetchNotifications } from './notificationActions.ts';
import { getNotificationsFetchedTimestamp } from './notificationsSelector.ts';

/** A fetch from here brings the newest page too, but as news: what happened on the board in view needs no bell. */
const BEGINNING_OF_TIME = 1;

/** What the service sent while the socket was away, however briefly, is not sent again. */
export function useNotificationsRefetch() {
  const { dispatch, getState } = useAppStore();
  const isConnected = useAppSelector(selectIsSocketConnected);
  const isReconnected = useAppSelector(selectIsSocketReconnected);
  // Without a connection yet, the fetch of the page's start also leaves a gap before that.
  const [hasGapAtStart] = useState(!isConnected);
  const isAfterGap = hasGapAtStart ? isConnected : isReconnected;

  useEffect(() => {
    if (!isAfterGap) return;
    const state = getState();
    const silence = Number(selectSocketConnectionTime(state)) - Number(selectSocketInterruptionTime(state));
    // After so long, as when the computer has slept, nobody has seen what happened on the board. Nor has a page that was
    // opened without the service.
    const hasSeenBoard = getNotificationsFetchedTimestamp(state) && silence <= MINUTE;
    dispatch(fetchNotifications({ after: hasSeenBoard ? BEGINNING_OF_TIME : 0 })).catch(ignoreFetchFailure);
  }, [dispatch, getState, isAfterGap]);
}
