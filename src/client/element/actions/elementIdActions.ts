import { USER_ERROR } from '#common/error/errorConstants.ts';
import { createElementId } from '#common/uid/createElementId.ts';
import { TICK_MAX, TIME_DIVISOR } from '#common/uid/uidConstants.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getClientIdSelector, getClientTickSelector } from '../../user/clientDataSelector.ts';
import { incrementClientTick } from '../../user/currentUserActions.ts';
import { NULL_CLIENT_ID } from '../../user/currentUserConstants.ts';
import { getServiceTime } from '../../utils/services/http/serviceClock.ts';
import { RefusedEditError } from './RefusedEditError.ts';

/** Ticks repeat. Each round of them is dated one second later, which keeps ids apart however many are made at once. */
const createIdForTick = (clientId: string, tick: number, time: number) =>
  createElementId(clientId, tick, time + Math.floor(tick / TICK_MAX) * TIME_DIVISOR);

/**
 * Reserves ids in one step and answers the function that hands them out by their number, from 0.
 * Without a client id it tells the user and throws: such ids would collide with other people's.
 */
export const reserveElementIds =
  (count: number): AppThunk<(order: number) => string> =>
  (dispatch, getState) => {
    const clientId = getClientIdSelector(getState());
    if (clientId === NULL_CLIENT_ID) {
      dispatch(openErrorNotice({ errorNoticeId: USER_ERROR.NO_CLIENT_ID }));
      throw new RefusedEditError('Element ids cannot be made before the current user is loaded');
    }

    const firstTick = getClientTickSelector(getState()) + 1;
    const time = getServiceTime();
    dispatch(incrementClientTick(count));
    return (order) => createIdForTick(clientId, firstTick + order, time);
  };

export const getNewElementId = (): AppThunk<string> => (dispatch) => dispatch(reserveElementIds(1))(0);
