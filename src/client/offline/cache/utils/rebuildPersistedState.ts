import { mapValues, omit, partition } from 'es-toolkit';
import { fromJS } from 'immutable';
import { isLastingBoardFetchError } from '#client/element/board/boardErrorUtils.ts';
import { logger } from '#client/logger/logger.ts';
import { LoggerChannel } from '#client/logger/loggerConstants.ts';
import type { PartialState } from '#client/store/packedState.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import {
  AsyncResourceStatus,
  AsyncResourceType,
} from '#client/utils/services/http/asyncResource/asyncResourceConstants.ts';
import type {
  AsyncResourceEntities,
  AsyncResourceEntity,
  AsyncResourcesState,
} from '#client/utils/services/http/asyncResource/asyncResourceTypes.ts';
import { NO_ERROR } from '#client/utils/services/http/asyncResource/reducers/asyncResourceEntityReducer.ts';
import { SocketConnectionStatus, SocketReconnectionMode } from '#client/utils/socket/socketConstants.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { VisibleConnectionStatus } from '../../visibleConnectionStatus/visibleConnectionStatusConstants.ts';
import type { Hydration } from '../localCacheReducer.ts';

const log = logger.createChannel(LoggerChannel.INSTANT_APP);

/** A refresh that failed or never ended takes nothing away from what was fetched before it. */
const holdsData = ({ fetched, error }: AsyncResourceEntity) => fetched && !isLastingBoardFetchError(error);

/** What is restored is due for a refresh: nobody has listened for changes since the snapshot was taken. */
export const asDue = (entity: AsyncResourceEntity): AsyncResourceEntity => ({
  ...entity,
  ...NO_ERROR,
  status: entity.status === AsyncResourceStatus.CACHED ? entity.status : AsyncResourceStatus.STALE,
  fetching: false,
  fetchedTime: 0,
});

function restoreEntities(entities: AsyncResourceEntities = {}, kind: string) {
  const [held, dropped] = partition(Object.entries(entities), ([, entity]) => holdsData(entity));
  for (const [id, entity] of dropped) log.debug('- Removing fetching/errored entity', kind, id, entity);
  return mapValues(Object.fromEntries(held), asDue);
}

const disconnectedSince = (time: number) => ({
  status: SocketConnectionStatus.DISCONNECTED,
  visibleConnectionStatus: VisibleConnectionStatus.connecting,
  reconnectionMode: SocketReconnectionMode.REHYDRATION,
  interruptionTime: time,
  disconnectionTime: time,
  channels: [],
  boardChannels: [],
});

export function rebuildPersistedState(state: PartialState, cacheTimestamp: number, cacheVersion: string) {
  const resources = omit(state.get('asyncResources') as AsyncResourcesState, [AsyncResourceType.trash]);
  const lastViewedBoardId = state.getIn(['app', 'currentUser', 'lastViewedBoard']);
  const hydration: Hydration = { hydrated: true, hydrationTimestamp: getCurrentTime(), cacheTimestamp, cacheVersion };

  return state
    .setIn(['app', 'currentUser', 'initialisationLastViewedBoardId'], lastViewedBoardId)
    .setIn(['app', 'socketConnection'], fromJS(disconnectedSince(cacheTimestamp)))
    .set('asyncResources', mapValues(resources, restoreEntities))
    .set('localCache', fromJS({ hydration })) as unknown as RootState;
}
