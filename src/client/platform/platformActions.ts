import type { PlatformDetails, PlatformType } from '#common/platform/platformTypes.ts';

export const PLATFORM_DETAILS_UPDATE = 'PLATFORM_DETAILS_UPDATE';
export const PWA_APP_INSTALLED = 'PWA_APP_INSTALLED';

export const updatePlatformDetails = (details: Partial<PlatformDetails>) =>
  ({ type: PLATFORM_DETAILS_UPDATE, details }) as const;

export const pwaAppInstalled = (platform: PlatformType) => ({ type: PWA_APP_INSTALLED, platform }) as const;

export type PlatformAction = ReturnType<typeof updatePlatformDetails | typeof pwaAppInstalled>;
