import { ElementType } from '#common/elements/elementTypes.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { getUserExperiments } from '#common/users/utils/userPropertyUtils.ts';
import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { getCanvasSizePojo } from '../../canvas/store/canvasSizeSelector.ts';
import { currentBoardDeepChildrenSelector } from '../../element/selectors/currentBoardDeepChildrenSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import {
  isPersistenceLayerEnabled,
  SUPPORTS_PERSISTENCE_LAYER,
} from '../../offline/persistence/utils/persistenceLayerSupport.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { getIsLocalCacheHydrated } from '../../store/localCacheSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUser, getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getUsers } from '../../user/usersSelector.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { analyticsLog, runIfAvailable } from '../analyticsInvocationUtils.ts';
import { type Attributes, GUEST_ID, type PerformanceAgent, pageClients } from '../pageClients.ts';
import type { TimingOperation } from './analyticsTimingService.ts';

/** A run that takes longer was interrupted, by a sleeping computer or a hidden tab. */
const MAX_OPERATION_LENGTHS: Record<TimingOperation, number> = {
  boardNavigation: 20 * SECOND,
  elementCreation: 5 * SECOND,
  'localCache.keyvalIdbInit': MINUTE,
  'localCache.getCachedReduxState': MINUTE,
  'localCache.getCachedReduxState.cacheObjectRetrieval': MINUTE,
  'localCache.getCachedReduxState.getPersistedState': MINUTE,
};

function getCurrentBoardElementCountAttributes(state: RootState): Attributes {
  const types = currentBoardDeepChildrenSelector(state).map(getElementType);
  const counts = Object.values(ElementType).map((type) => [
    `elementCounts.currentBoard.${type.toLowerCase()}`,
    types.filter((found) => found === type).length,
  ]);
  return { ...Object.fromEntries(counts), 'elementCounts.currentBoard.total': types.length };
}

const collectCommonStoreAttributes = (state: RootState): Attributes => ({
  'storeCounts.elements': getElements(state).size,
  'storeCounts.users': getUsers(state).size,
  'canvasDimensions.width': getCanvasSizePojo(state).width,
  'canvasDimensions.height': getCanvasSizePojo(state).height,
  ...getCurrentBoardElementCountAttributes(state),
  clientLocalCache: getUserExperiments(getCurrentUser(state)).includes(ExperimentId.clientLocalCache),
  clientLocalCacheRehydration: getIsLocalCacheHydrated(state),
  clientPersistenceEnabled: isPersistenceLayerEnabled(state),
});

/** The agent is told about the page with every report, since it and the consent may both have come late. */
function describePage(agent: PerformanceAgent, state?: RootState) {
  agent.setApplicationVersion(getClientConfig().appVersion);
  if (state) agent.setUserId(getCurrentUserId(state) || GUEST_ID);
  const attributes = {
    applicationType: platformSingleton.appType,
    supportsPersistenceLayer: SUPPORTS_PERSISTENCE_LAYER,
    ...(state && collectCommonStoreAttributes(state)),
  };
  for (const [name, value] of Object.entries(attributes)) agent.setCustomAttribute(name, value);
}

const call = runIfAvailable('New Relic', () => pageClients.newrelic);

const addPageAction = call('addPageAction', (agent, name: string, attributes: Attributes) =>
  agent.addPageAction(name, attributes),
);

function sendPageAction(name: string, attributes: Attributes = {}, state?: RootState) {
  if (pageClients.newrelic) describePage(pageClients.newrelic, state);
  addPageAction(name, attributes);
}

function reportOperation(operation: TimingOperation, duration: number, attributes?: Attributes, state?: RootState) {
  const limit = MAX_OPERATION_LENGTHS[operation];
  if (duration <= limit) return sendPageAction(operation, { duration, ...attributes }, state);
  analyticsLog.warn(
    `New Relic: Ignoring "${operation}" operation that took longer than ${limit / SECOND} seconds`,
    duration,
  );
}

export const performanceMonitor = {
  sendPageAction,
  reportOperation,
  sendPageLoadFinished: call('finished', (agent, time: number) => agent.finished(time)),
};
