import { ElectronVisible } from '../../../../components/electron/ElectronVisible.tsx';
import { PopupPanelAsideSection } from '../../../../components/popupPanel/types/popupLayouts.tsx';
import { getPlatformDetailsSelector, selectIsPwa } from '../../../../platform/platformSelector.ts';
import { lazyView } from '../../../../routing/lazyView.tsx';
import { useAppSelector } from '../../../../store/storeHooks.ts';
import { createVersionString } from '../../../../utils/versionUtils.ts';

const ElectronUpdateStatus = lazyView(
  () => import('../../../../version/ElectronUpdateStatus.tsx'),
  'ElectronUpdateStatus',
);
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
