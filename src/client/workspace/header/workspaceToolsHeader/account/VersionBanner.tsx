import { ElectronVisible } from '#client/components/electron/ElectronVisible.tsx';
import { PopupPanelAsideSection } from '#client/components/popupPanel/types/popupLayouts.tsx';
import { getPlatformDetailsSelector, selectIsPwa } from '#client/platform/platformSelector.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { createVersionString } from '#client/utils/versionUtils.ts';

const ElectronUpdateStatus = lazyView(() => import('#client/version/ElectronUpdateStatus.tsx'), 'ElectronUpdateStatus');
const PwaAppVersionStatus = lazyView(() => import('./pwa/PwaAppVersionStatus.tsx'), 'PwaAppVersionStatus');

export function VersionBanner() {
  const platformDetails = useAppSelector(getPlatformDetailsSelector);
  const isPwa = useAppSelector(selectIsPwa);

  return (
    <PopupPanelAsideSection className="VersionBanner">
      <div className="VersionString">{createVersionString(platformDetails)}</div>
      <ElectronVisible>
        <ElectronUpdateStatus />
      </ElectronVisible>
      {isPwa && <PwaAppVersionStatus />}
    </PopupPanelAsideSection>
  );
}
