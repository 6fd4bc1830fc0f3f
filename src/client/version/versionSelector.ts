import type { RootState } from '../store/storeTypes.ts';
import type { VersionState } from './versionReducer.ts';

/** The desktop application has an updater in place of this slice. */
const getSlice = (state: RootState): VersionState | undefined => state.get('app').get('version');

export const isUpdateAvailableSelector = (state: RootState) => getSlice(state)?.get('updateAvailable');
export const isCurrentVersionSafeSelector = (state: RootState) => getSlice(state)?.get('isCurrentVersionSafe');
export const getCurrentAppVersion = (state: RootState) => getSlice(state)?.get('currentVersion');
