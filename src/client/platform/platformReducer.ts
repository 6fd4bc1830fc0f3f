import type { PlatformDetails } from '#common/platform/platformTypes.ts';
import { PLATFORM_DETAILS_UPDATE, type PlatformAction, PWA_APP_INSTALLED } from './platformActions.ts';
import { getApplicationType } from './platformInitialisationUtils.ts';
import { dangerouslyUpdatePlatformSingletonDetails, platformSingleton } from './platformSingleton.ts';

const initialState: PlatformDetails = structuredClone(platformSingleton);

export function platformReducer(state: PlatformDetails = initialState, action: PlatformAction): PlatformDetails {
  switch (action.type) {
    case PLATFORM_DETAILS_UPDATE:
      // The singleton is changed here, so that it follows in both processes before any subscriber of the store runs.
      dangerouslyUpdatePlatformSingletonDetails(action.details);
      return { ...state, ...action.details };
    case PWA_APP_INSTALLED:
      return { ...state, appType: getApplicationType(state.capacitorPlatform, state.type, state.formFactor) };
    default:
      return state;
  }
}
