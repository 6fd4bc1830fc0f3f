import type { AppAction } from '#common/actions/actionTypes.ts';
import { ELECTRON_APP_WAKE } from '#common/electron/electronConstants.ts';
import type { AppMiddleware } from '../../store/storeTypes.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { APP_DID_REHYDRATE_FROM_LOCAL_CACHE } from '../cache/localCacheActions.ts';
import { orchestrateReconnect } from './appServerReconnectionActions.ts';

const shouldReconnect = ({ type, remote }: AppAction) =>
  !remote && (type === ELECTRON_APP_WAKE || type === APP_DID_REHYDRATE_FROM_LOCAL_CACHE);

export const appServerReconnectionMiddleware: AppMiddleware =
  ({ dispatch }) =>
  (next) =>
  (action) => {
    if (shouldReconnect(action)) dispatch(orchestrateReconnect()).catch(ignoreFetchFailure);
    return next(action);
  };
