import { difference } from 'es-toolkit';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { userNavigate } from '#common/users/userNavigationActions.ts';
import { shallowEqual } from '#common/utils/equality.ts';
import { type CurrentBoardProps, getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { fetchUsersActivity } from '../../user/userService.ts';
import {
  markAsyncResourceAsStale,
  updateFetchedTimeAsyncResource,
} from '../services/http/asyncResource/asyncResourceActions.ts';
import { AsyncResourceStatus, AsyncResourceType } from '../services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourcesTypeState } from '../services/http/asyncResource/asyncResourceSelector.ts';
import { channelsUpdated } from '../socket/socketActions.ts';
import {
  selectIsSocketConnected,
  selectSocketChannels,
  selectSocketConnection,
  selectSocketConnectionTime,
} from '../socket/socketConnectionSelector.ts';
import { socketChannelSelector } from './socketChannelSelector.ts';

/** The boards of which a change may have gone unheard: off their channel, or read before the present connection. */
function getStaleBoardIds(state: RootState) {
  const channels = selectSocketChannels(state);
  const connectionTime = selectSocketConnectionTime(state) ?? 0;

  return Object.values(getAsyncResourcesTypeState(AsyncResourceType.boards)(state))
    .filter(({ status }) => status === AsyncResourceStatus.FETCHED)
    .filter(({ id, fetchedTime = 0 }) => !channels.includes(id) || fetchedTime < connectionTime)
    .map(({ id }) => id);
}

const markStaleBoards = (): AppThunk => (dispatch, getState) => {
  const ids = getCurrentUserIsGuest(getState()) ? [] : getStaleBoardIds(getState());
  if (ids.length === 0) return;

  const actions = [
    updateFetchedTimeAsyncResource(AsyncResourceType.boards, ids, { fetchedTime: 0 }),
    markAsyncResourceAsStale(AsyncResourceType.boards, ids),
  ];
  dispatch(createBatchAction({ actions }));
};

/** Joins and leaves channels until the client holds those that the state asks for. */
export const syncSocketChannels =
  (props?: CurrentBoardProps): AppThunk =>
  (dispatch, getState) => {
    // Stale boards are marked first, while the joined channels still tell which boards nobody has been listening to.
    dispatch(markStaleBoards());

    const state = getState();
    const { channels, boardChannels } = socketChannelSelector(state, props);
    const held = selectSocketChannels(state).toArray();
    const [joined, left] = [difference(channels, held), difference(held, channels)];
    const isSameOrder = shallowEqual(boardChannels, selectSocketConnection(state).get('boardChannels').toArray());
    if (joined.length > 0 || left.length > 0 || !isSameOrder)
      dispatch(channelsUpdated({ joined, left, boardChannels }));
  };

/** Tells the service where the user is, which it forgets when the connection ends. */
export const announcePresence = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const newBoardId = getCurrentBoardId(state);
  if (!newBoardId) return;
  dispatch(userNavigate({ userId: getCurrentUserId(state), newBoardId, previousBoardId: null, persist: false }));
};

/** Asks what the others are doing: this client has not heard what happened on a board before it joined the channel. */
export const refreshPresence = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (selectIsSocketConnected(getState())) await dispatch(fetchUsersActivity());
};
