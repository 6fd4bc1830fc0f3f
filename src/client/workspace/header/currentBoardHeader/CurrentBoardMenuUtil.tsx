import { Icon } from '../../../components/icons/Icon.tsx';
import { PopupPanel } from '../../../components/popupPanel/PopupPanel.tsx';
import { PopupToolButton } from '../../../components/popupPanel/PopupToolButton.tsx';
import { PopupId, PopupSection } from '../../../components/popupPanel/popupConstants.ts';
import { lazyView } from '../../../routing/lazyView.tsx';

const CurrentBoardMenuPopup = lazyView(async () => (await import('./CurrentBoardMenuPopup.tsx')).CurrentBoardMenuPopup);

export const CurrentBoardMenuUtil = () => (
  <div className="CurrentBoardMenuUtil CurrentBoardHeaderUtil">
    <PopupToolButton
      aria-label="Board menu"
      popupId={PopupId.CURRENT_BOARD_MENU}
      closeSection={PopupSection.HEADER}
      icon={<Icon name="menu-ellipsis" />}
    />
    <PopupPanel popupId={PopupId.CURRENT_BOARD_MENU} className="CurrentBoardMenuPopupPanel">
      <CurrentBoardMenuPopup />
    </PopupPanel>
  </div>
);
