import { mapValues, omit, pickBy } from 'es-toolkit';
import type { UserRecord } from '#common/users/userModel.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { isLastingBoardFetchError } from '../../../element/board/boardErrorUtils.ts';
import { type PlainState, produceImmutableReducerState } from '../../../store/plainState.ts';
import {
  AsyncResourceStatus,
  AsyncResourceType,
} from '../../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import type {
  AsyncResourceEntities,
  AsyncResourceEntity,
  AsyncResourcesState,
} from '../../../utils/services/http/asyncResource/asyncResourceTypes.ts';
import { NO_ERROR } from '../../../utils/services/http/asyncResource/reducers/asyncResourceEntityReducer.ts';
import { SocketConnectionStatus, SocketReconnectionMode } from '../../../utils/socket/socketConstants.ts';
import type { Hydration } from '../localCacheReducer.ts';

type CachedSlices = { app: { currentUser: UserRecord }; asyncResources: AsyncResourcesState };

/** A refresh that failed or never ended takes nothing away from what was fetched before it. */
const holdsData = ({ fetched, error }: AsyncResourceEntity) => fetched && !isLastingBoardFetchError(error);

/** Nobody has been listening for changes since the snapshot was taken. */
const asDue = (entity: AsyncResourceEntity): AsyncResourceEntity => ({
  ...entity,
  ...NO_ERROR,
  status: entity.status === AsyncResourceStatus.CACHED ? entity.status : AsyncResourceStatus.STALE,
  fetching: false,
  fetchedTime: 0,
});

const restoreEntities = (entities: AsyncResourceEntities = {}) =>
  mapValues(pickBy(entities, holdsData) as AsyncResourceEntities, asDue);

const disconnectedSince = (time: number) => ({
  status: SocketConnectionStatus.DISCONNECTED,
  reconnectionMode: SocketReconnectionMode.REHYDRATION,
  interruptionTime: time,
  disconnectionTime: time,
  channels: [],
  boardChannels: [],
});

export function rebuildPersistedState(state: PlainState, cacheTimestamp: number, cacheVersion: string) {
  const { app, asyncResources } = state as CachedSlices;
  const hydration: Hydration = { hydrated: true, hydrationTimestamp: getCurrentTime(), cacheTimestamp, cacheVersion };

  return produceImmutableReducerState({
    ...state,
    app: {
      ...app,
      currentUser: { ...app.currentUser, initialisationLastViewedBoardId: app.currentUser.lastViewedBoard },
      socketConnection: disconnectedSince(cacheTimestamp),
    },
    asyncResources: mapValues(omit(asyncResources, [AsyncResourceType.trash]), restoreEntities),
    localCache: { hydration },
  });
}
