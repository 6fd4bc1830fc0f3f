import { ApplicationType } from '#common/platform/platformTypes.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { getNativePlugin } from '../nativePlugins.ts';

const ANDROID_PACKAGE_ID = 'app.quorvine.android';

export function getAppStoreId(appType: ApplicationType) {
  switch (appType) {
    case ApplicationType.androidFlutter:
    case ApplicationType.androidCapacitor:
    case ApplicationType.androidTabletCapacitor:
      return ANDROID_PACKAGE_ID;
    case ApplicationType.iphoneSwift:
    case ApplicationType.ipadSwift:
    case ApplicationType.iphoneCapacitor:
    case ApplicationType.ipadCapacitor:
      return `id${getClientConfig().appStore?.iOSAppId}`;
    default:
      return null;
  }
}

/** A store that does not open is not reported: the button is still there. */
export async function openPlatformStore(appType: ApplicationType) {
  const appId = getAppStoreId(appType);
  if (appId)
    await getNativePlugin('AppStore')
      ?.openStoreListing({ appId })
      .catch(() => undefined);
}
