import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { SimpleUserAvatar } from '#client/components/userAvatar/UserAvatar.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUser } from '#client/user/currentUserSelector.ts';
import { HeaderUtil, HeaderUtilPopupButton } from '../../HeaderUtil.tsx';
import { AccountPopup } from './AccountPopup.tsx';
import { DarkModeSuggestionPopup } from './darkModeSuggestion/DarkModeSuggestionPopup.tsx';
import { AppVersionPoll } from './pwa/PwaAppVersionPoll.tsx';
import { UpdateNotify } from './UpdateNotify.tsx';

const AVATAR_SIZE = 28;

export function AccountUtil() {
  const currentUser = useAppSelector(getCurrentUser);

  return (
    <HeaderUtil className="AccountUtil">
      <HeaderUtilPopupButton label="Settings" popupId={PopupId.USER}>
        <SimpleUserAvatar user={currentUser} size={AVATAR_SIZE} />
        <UpdateNotify />
      </HeaderUtilPopupButton>
      <AppVersionPoll />
      <DarkModeSuggestionPopup />
      <AccountPopup />
    </HeaderUtil>
  );
}
