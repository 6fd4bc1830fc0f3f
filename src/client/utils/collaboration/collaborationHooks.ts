import { throttle } from 'es-toolkit';
import { useEffect, useRef } from 'react';
import { userActivityHeartbeat } from '#common/users/userActions.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { refreshBoard } from '../../element/board/boardService.ts';
import { getSelectedElementIdSet } from '../../element/selection/selectedElementsSelector.ts';
import { reclaimSelection } from '../../remoteActivity/remoteActivityActions.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { fetchUsersById } from '../../user/userService.ts';
import { useUpdateEffect } from '../react/useUpdateEffect.ts';
import { ignoreFetchFailure } from '../services/http/asyncResource/asyncResource.ts';
import { AsyncResourceStatus, AsyncResourceType } from '../services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from '../services/http/asyncResource/asyncResourceSelector.ts';
import {
  selectIsSocketConnected,
  selectIsVisiblyDisconnected,
  selectSocketConnectionTime,
} from '../socket/socketConnectionSelector.ts';
import { announcePresence, refreshPresence, syncSocketChannels } from './collaborationActions.ts';
import { getTrackedUserIds } from './remoteUsersSelector.ts';
import { socketChannelSelector } from './socketChannelSelector.ts';

const HEARTBEAT_INTERVAL = MINUTE;
const ACTIVITY_EVENTS = ['pointerdown', 'pointermove', 'keydown'];

export function useSocketChannels(currentBoardId: string) {
  const dispatch = useAppDispatch();
  const wanted = useAppSelector((state) => socketChannelSelector(state, { currentBoardId }));
  const connectionTime = useAppSelector(selectSocketConnectionTime);

  useEffect(() => dispatch(syncSocketChannels({ currentBoardId })), [dispatch, currentBoardId, wanted, connectionTime]);
}

export function useStaleBoardRefresh(boardId: string) {
  const dispatch = useAppDispatch();
  const isDue = useAppSelector(
    (state) =>
      selectIsSocketConnected(state) &&
      getAsyncResourceEntityState(state, AsyncResourceType.boards, boardId)?.status === AsyncResourceStatus.STALE,
  );

  useEffect(() => {
    if (isDue) dispatch(refreshBoard({ boardId })).catch(ignoreFetchFailure);
  }, [dispatch, boardId, isDue]);
}

export function useUserActivityHeartbeat() {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const isConnected = useAppSelector(selectIsSocketConnected);

  useEffect(() => {
    if (!isConnected) return;

    const beat = throttle(() => dispatch(userActivityHeartbeat({ userId })), HEARTBEAT_INTERVAL, {
      edges: ['leading'],
    });
    for (const name of ACTIVITY_EVENTS) window.addEventListener(name, beat, { capture: true, passive: true });
    return () => {
      for (const name of ACTIVITY_EVENTS) window.removeEventListener(name, beat, { capture: true });
    };
  }, [dispatch, userId, isConnected]);
}

/** With every connection: says where this user is. Then, and on every board: asks what the others are doing. */
export function usePresenceExchange(currentBoardId: string) {
  const { dispatch, getState } = useAppStore();
  const connectionTime = useAppSelector(selectSocketConnectionTime);
  const isAway = useAppSelector(selectIsVisiblyDisconnected);
  /** What was selected when an outage had lasted for a while. */
  const heldBefore = useRef<ReadonlySet<string>>(undefined);

  useEffect(() => {
    if (isAway) heldBefore.current = getSelectedElementIdSet(getState());
  }, [getState, isAway]);

  useEffect(() => {
    if (!connectionTime) return;
    const heldIds = heldBefore.current;
    heldBefore.current = undefined;
    dispatch(announcePresence());
    dispatch(refreshPresence()).then(() => dispatch(reclaimSelection(heldIds)), ignoreFetchFailure);
  }, [dispatch, connectionTime]);

  useUpdateEffect(() => {
    dispatch(refreshPresence()).catch(ignoreFetchFailure);
  }, [currentBoardId]);
}

/** Fetches the records of people who turn up on a board: they are known by id alone at first. */
export function useTrackedUserRecords() {
  const dispatch = useAppDispatch();
  const userIds = useAppSelector(getTrackedUserIds);

  useEffect(() => {
    dispatch(fetchUsersById(userIds));
  }, [dispatch, userIds]);
}
