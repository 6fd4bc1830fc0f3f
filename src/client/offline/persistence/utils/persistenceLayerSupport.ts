import { platformSingleton } from '#client/platform/platformSingleton.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getIsFeatureEnabledForCurrentUser } from '#client/user/currentUserSelector.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';

const { supportsIndexedDb, supportsWorker } = platformSingleton.features;

export const SUPPORTS_PERSISTENCE_LAYER = supportsIndexedDb && supportsWorker;

export const isPersistenceLayerEnabled = (state: RootState) =>
  SUPPORTS_PERSISTENCE_LAYER && getIsFeatureEnabledForCurrentUser(ExperimentId.clientPersistence)(state);
