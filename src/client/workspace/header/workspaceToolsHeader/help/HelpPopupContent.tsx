import { CONTACT_SUPPORT_LINK } from '#client/analytics/supportChat/contactSupportLink.ts';
import { AnchorButton, type AnchorButtonProps } from '#client/components/buttons/AnchorButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { getHelpCenterUrl } from '#client/utils/linkConstants.ts';
import { openShortcutsModal } from '#client/workspace/shortcuts/workspaceShortcutActions.ts';
import { ReleaseNotes } from './ReleaseNotes.tsx';
import './HelpPopupContent.scss';

const HelpLink = ({ icon, children, ...props }: AnchorButtonProps & { icon: IconName }) => (
  <AnchorButton {...props} className="HelpLink">
    <Icon name={icon} />
    {children}
  </AnchorButton>
);

export function HelpPopupContent() {
  const dispatch = useAppDispatch();

  function showShortcuts() {
    dispatch(closePopup(PopupId.HELP));
    dispatch(openShortcutsModal());
  }

  return (
    <div className="HelpPopupContent">
      <div className="links">
        <HelpLink icon="context-menu-keyboard" onClick={showShortcuts}>
          Keyboard shortcuts
        </HelpLink>
        <HelpLink icon="context-menu-open" href={getHelpCenterUrl()} target="_blank">
          Help center
        </HelpLink>
        <HelpLink icon="context-menu-comment" {...CONTACT_SUPPORT_LINK}>
          Contact support
        </HelpLink>
      </div>
      <ReleaseNotes />
    </div>
  );
}
