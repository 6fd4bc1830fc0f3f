import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { platformSingleton } from '../../../platform/platformSingleton.ts';
import type { RootState } from '../../../store/storeTypes.ts';
import { getIsFeatureEnabledForCurrentUser } from '../../../user/currentUserSelector.ts';

const { supportsIndexedDb, supportsWorker } = platformSingleton.features;

export const SUPPORTS_PERSISTENCE_LAYER = supportsIndexedDb && supportsWorker;

export const isPersistenceLayerEnabled = (state: RootState) =>
  SUPPORTS_PERSISTENCE_LAYER && getIsFeatureEnabledForCurrentUser(ExperimentId.clientPersistence)(state);
