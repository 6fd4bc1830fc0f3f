import { VERSION_UPDATE_AVAILABLE } from './versionConstants.ts';

export const versionUpdateAvailable = ({ safe }: { safe?: boolean }) =>
  ({ type: VERSION_UPDATE_AVAILABLE, safe }) as const;

export type VersionAction = ReturnType<typeof versionUpdateAvailable>;
