import { ApplicationType, type PlatformDetails } from '#common/platform/platformTypes.ts';

export function createVersionString({
  appType,
  appVersion,
  appBuild,
}: Pick<PlatformDetails, 'appType' | 'appVersion' | 'appBuild'>) {
  switch (appType) {
    case ApplicationType.iphoneCapacitor:
    case ApplicationType.ipadCapacitor:
      return `Quorvine iOS app v${appVersion} (${appBuild})`;
    case ApplicationType.androidCapacitor:
    case ApplicationType.androidTabletCapacitor:
      return `Quorvine Android app v${appVersion} (${appBuild})`;
    case ApplicationType.windowsPwa:
    case ApplicationType.macPwa:
    case ApplicationType.electronMac:
      return `Quorvine desktop app v${appVersion}`;
    default:
      return `Quorvine app v${appVersion}`;
  }
}
