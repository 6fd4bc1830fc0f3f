import { autoUpdateForcePoll, autoUpdateInstallUpdate } from '#common/electron/electronActions.ts';
import type { ApplicationType } from '#common/platform/platformTypes.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { QuorvineLogo } from '../../components/icons/QuorvineLogo.tsx';
import { Modal } from '../../components/modal/Modal.tsx';
import { refreshPage } from '../../routing/pageLoad.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { ElectronUpdateStatus } from '../../version/ElectronUpdateStatus.tsx';
import { getAutoUpdateState, getIsUpdateReady } from '../../version/electronUpdateSelector.ts';
import { UpdateIllustration } from '../../version/UpdateIllustration.tsx';
import { isDesktopApp } from '../platformDetailsUtils.ts';
import { selectIsMobileAppMode } from '../platformSelector.ts';
import { getAppStoreId, openPlatformStore } from '../utils/platformStore.ts';
import './platformBlocker.scss';
import './VersionBlockingFullScreenPrompt.scss';

const LOGO_SIZE = 24;

export function VersionBlockingFullScreenPrompt({ appType }: { appType: ApplicationType }) {
  const dispatch = useAppDispatch();
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const isUpdateReady = useAppSelector(getIsUpdateReady);
  const hasUpdaterNews = useAppSelector(getAutoUpdateState) && !isUpdateReady;

  function handleUpdate() {
    if (isDesktopApp({ appType })) dispatch(isUpdateReady ? autoUpdateInstallUpdate() : autoUpdateForcePoll());
    else if (getAppStoreId(appType)) void openPlatformStore(appType);
    else refreshPage();
  }

  return (
    <Modal className="version-blocker platform-blocker" role="alertdialog" fillScreen={isMobile}>
      <div className="container">
        <UpdateIllustration className="maintenance-image" />
        <h2 className="title">Update required</h2>
        <p className="subtitle">This version of Quorvine is no longer supported</p>
        <StyledButton className="primary" onClick={handleUpdate}>
          Update to the latest version
        </StyledButton>
        {hasUpdaterNews && <ElectronUpdateStatus />}
        <div className="logo">
          <QuorvineLogo size={LOGO_SIZE} animate={false} />
          Quorvine
        </div>
      </div>
    </Modal>
  );
}
