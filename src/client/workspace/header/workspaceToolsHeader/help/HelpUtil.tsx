import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupPanel } from '#client/components/popupPanel/PopupPanel.tsx';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { HeaderUtil, HeaderUtilPopupButton } from '../../HeaderUtil.tsx';

const HelpPopupContent = lazyView(() => import('./HelpPopupContent.tsx'), 'HelpPopupContent');

export const HelpUtil = () => (
  <HeaderUtil id="header-help-util" className="HelpUtil">
    <HeaderUtilPopupButton label="Help" popupId={PopupId.HELP}>
      <Icon name="nav-help" />
    </HeaderUtilPopupButton>
    <PopupPanel popupId={PopupId.HELP} className="HelpPopup">
      <HelpPopupContent />
    </PopupPanel>
  </HeaderUtil>
);
