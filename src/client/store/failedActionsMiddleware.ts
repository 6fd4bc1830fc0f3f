import { logger } from '../logger/logger.ts';
import type { AppMiddleware, AppThunk } from './storeTypes.ts';

/**
 * Leaves out an action from elsewhere on which a reducer fails: passed on, the error would end the desktop application.
 * `catchUp` brings in what the store lacks then. It is no such action itself, so it is not repeated if it fails, too.
 */
export const createFailedActionsMiddleware =
  (catchUp?: () => AppThunk): AppMiddleware =>
  ({ dispatch }) =>
  (next) =>
  (action) => {
    try {
      return next(action);
    } catch (error) {
      if (!action.remote && !action.clientProcess) throw error;
      logger.error(`An action of type ${action.type} has failed and is left out`, error);
      if (catchUp) dispatch(catchUp());
      return action;
    }
  };
