import { PopupPanel } from '../components/popupPanel/PopupPanel.tsx';
import { PopupId } from '../components/popupPanel/popupConstants.ts';
import { ElectronUpdateStatus } from './ElectronUpdateStatus.tsx';
import { UpdateIllustration } from './UpdateIllustration.tsx';
import './ElectronAppUpdateRequiredPopup.scss';

export const ElectronAppUpdateRequiredPopup = () => (
  <PopupPanel
    popupId={PopupId.ELECTRON_UPDATE_REQUIRED}
    className="ElectronAppUpdateRequiredPopup"
    forceVisible
    stayOpen
  >
    <div className="warning-content" role="alert">
      <UpdateIllustration className="illustration-container" />
      <div className="body">
        <h3>Your Quorvine version is too old</h3>
        <p>
          To ensure you get the latest features and avoid unexpected bugs you must update your Quorvine application.
        </p>
        <div className="update-status-container">
          <ElectronUpdateStatus />
        </div>
      </div>
    </div>
  </PopupPanel>
);
