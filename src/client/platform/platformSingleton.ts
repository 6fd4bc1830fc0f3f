import type { PlatformDetails } from '#common/platform/platformTypes.ts';
import { setLastAppMode } from './platformAppModeUtils.ts';
import { getInitialPlatformDetails } from './platformInitialisationUtils.ts';

/** For code without access to the store. Views read the `platform` slice, which redraws them when it changes. */
export const platformSingleton: Readonly<PlatformDetails> = getInitialPlatformDetails();

/** Leaves the store behind: dispatch `updatePlatformDetails`, which changes both. */
export function dangerouslyUpdatePlatformSingletonDetails(details: Partial<PlatformDetails>) {
  Object.assign(platformSingleton, details);
  setLastAppMode(platformSingleton.appMode);
}
