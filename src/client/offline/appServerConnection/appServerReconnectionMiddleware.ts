import type { AppAction } from '#common/actions/actionTypes.ts';
import { ELECTRON_APP_WAKE } from '#common/electron/electronConstants.ts';
import { NATIVE_APP_LIFECYCLE_EVENT } from '../../nativeBridges/nativeAppLifecycle.ts';
import type { AppMiddleware } from '../../store/storeTypes.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { APP_DID_REHYDRATE_FROM_LOCAL_CACHE } from '../cache/localCacheActions.ts';
import { orchestrateReconnect } from './appServerReconnectionActions.ts';

const isNativeAppBack = (action: AppAction) =>
  action.type === NATIVE_APP_LIFECYCLE_EVENT && 'status' in action && action.status === 'active';

const shouldReconnect = (action: AppAction) =>
  !action.remote &&
  (action.type === ELECTRON_APP_WAKE || action.type === APP_DID_REHYDRATE_FROM_LOCAL_CACHE || isNativeAppBack(action));

export const appServerReconnectionMiddleware: AppMiddleware =
  ({ dispatch }) =>
  (next) =>
  (action) => {
    if (shouldReconnect(action)) dispatch(orchestrateReconnect()).catch(ignoreFetchFailure);
    return next(action);
  };
