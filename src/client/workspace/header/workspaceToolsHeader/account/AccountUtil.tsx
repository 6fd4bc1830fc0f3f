import { PopupId } from '../../../../components/popupPanel/popupConstants.ts';
import { SimpleUserAvatar } from '../../../../components/userAvatar/UserAvatar.tsx';
import { useAppSelector } from '../../../../store/storeHooks.ts';
import { getCurrentUser } from '../../../../user/currentUserSelector.ts';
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
