import { Icon } from '../../../../components/icons/Icon.tsx';
import { PopupPanel } from '../../../../components/popupPanel/PopupPanel.tsx';
import { PopupId } from '../../../../components/popupPanel/popupConstants.ts';
import { lazyView } from '../../../../routing/lazyView.tsx';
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
