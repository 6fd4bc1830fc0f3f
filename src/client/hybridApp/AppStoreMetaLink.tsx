import { ApplicationType } from '#common/platform/platformTypes.ts';
import { isPlatformIos } from '../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../platform/platformSelector.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';

/** Makes the browser of an iPhone or iPad offer to open the board in the native app, if there is one. */
export function AppStoreMetaLink({ currentBoardId }: { currentBoardId: string }) {
  const platform = useAppSelector(getPlatformDetailsSelector);
  const appId = getClientConfig().appStore?.iOSAppId;
  if (!appId || !isPlatformIos(platform) || platform.appType !== ApplicationType.web) return null;

  return <meta name="apple-itunes-app" content={`app-id=${appId}, app-argument=quorvine://board/${currentBoardId}`} />;
}
