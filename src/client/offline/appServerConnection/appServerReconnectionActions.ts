import { getCurrentBoardIdFromState } from '../../currentBoard/currentBoardIdSelector.ts';
import { refreshBoard } from '../../element/board/boardService.ts';
import { logger } from '../../logger/logger.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { fetchUsersActivity } from '../../user/userService.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { selectIsSocketConnected } from '../../utils/socket/socketConnectionSelector.ts';
import { checkAppServerConnection } from '../appServerConnectionUtil.ts';
import {
  APP_END_CURRENT_BOARD_REFRESH,
  APP_START_CURRENT_BOARD_REFRESH,
} from './appServerReconnectionStatusConstants.ts';

const log = logger.createChannel(LoggerChannel.APP_SERVER_RECONNECTION);

let orchestratingReconnection = false;

const catchUp = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (!(await checkAppServerConnection())) return log.info('Unable to connect to app server - abandoning reconnection');
  if (selectIsSocketConnected(getState())) {
    return log.info('Socket is already connected - no need to trigger reconnection');
  }

  log.info('Performing reconnection - fetching user activity and refreshing current board');
  dispatch(fetchUsersActivity()).catch(ignoreFetchFailure);

  const boardId = getCurrentBoardIdFromState(getState());
  if (!boardId) return log.warn('No current board ID - not triggering board refresh');

  // No `afterTimestamp` is given: the interruption's time is by this machine's clock, and a dead line is noticed late.
  await dispatch(
    refreshBoard({
      boardId,
      loadAncestors: true,
      beforeRefresh: () => dispatch({ type: APP_START_CURRENT_BOARD_REFRESH }),
      afterRefresh: () => dispatch({ type: APP_END_CURRENT_BOARD_REFRESH }),
    }),
  );
};

/** After a gap, catches up over HTTP without waiting for the socket. */
export const orchestrateReconnect = (): AppThunk<Promise<void>> => async (dispatch) => {
  log.info('Orchestrating reconnection');
  if (orchestratingReconnection) return log.info('Already orchestrating reconnection - abandoning reconnection');

  orchestratingReconnection = true;
  try {
    await dispatch(catchUp());
  } finally {
    orchestratingReconnection = false;
  }
};
