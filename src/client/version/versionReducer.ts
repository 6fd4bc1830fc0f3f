import { Map, type MapOf } from 'immutable';
import { getClientConfig } from '../utils/getClientConfig.ts';
import type { VersionAction } from './versionActions.ts';
import { VERSION_UPDATE_AVAILABLE } from './versionConstants.ts';

type VersionFields = {
  currentVersion: string | undefined;
  updateAvailable: boolean;
  /** Not set when the service gave no verdict. */
  isCurrentVersionSafe: boolean | undefined;
};

export type VersionState = MapOf<VersionFields>;

// The state is not made at load: the shell fills in the configuration only after its modules are there.
const createInitialState = () =>
  Map<VersionFields>({
    currentVersion: getClientConfig().appVersion,
    updateAvailable: false,
    isCurrentVersionSafe: true,
  });

export const versionReducer = (state: VersionState = createInitialState(), action: VersionAction): VersionState =>
  action.type === VERSION_UPDATE_AVAILABLE
    ? state.set('updateAvailable', true).set('isCurrentVersionSafe', action.safe)
    : state;
