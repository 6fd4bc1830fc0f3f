import type { AppAction } from '#common/actions/actionTypes.ts';
import type { AppMiddlewareApi, AppThunk, Next, ThunkArg } from './storeTypes.ts';

export const createThunkMiddleware =
  (thunkArg: ThunkArg = {}) =>
  ({ dispatch, getState }: AppMiddlewareApi) =>
  (next: Next) =>
  (action: AppAction | AppThunk<unknown>) =>
    typeof action === 'function' ? action(dispatch, getState, thunkArg) : next(action);
