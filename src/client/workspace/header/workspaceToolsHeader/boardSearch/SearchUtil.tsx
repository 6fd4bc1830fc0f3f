import { useEffect } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupPanel } from '#client/components/popupPanel/PopupPanel.tsx';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getIsFeatureEnabledForCurrentUser } from '#client/user/currentUserSelector.ts';
import { KeysHeld } from '#client/utils/keyboard/heldKeys.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { HeaderUtil, HeaderUtilPopupButton } from '../../HeaderUtil.tsx';
import { boardSearchPopupStayActivePredicate } from './searchPopupActions.ts';
import { useBoardSearchState } from './useBoardSearchState.ts';

const SHORTCUT = ['command', 'f'];
const PRELOAD_DELAY = 3 * SECOND;

const LoadableBoardSearchPanel = lazyView(() => import('./BoardSearchPanel.tsx'), 'BoardSearchPanel', <KeysHeld />);
const LoadableElementSearchPopup = lazyView(
  () => import('../elementSearch/ElementSearchPopup.tsx'),
  'ElementSearchPopup',
  <KeysHeld />,
);

/** The service completes its index before every search, so both switches are on unless a user's flag says no. */
const boardSearchPopupEnabledSelector = (state: RootState) =>
  getIsFeatureEnabledForCurrentUser('boardSearch', true)(state) &&
  getIsFeatureEnabledForCurrentUser('boardSearchIndexComplete', true)(state);

/** Keeps what was asked, so that it outlives the panel. */
export function SearchUtil() {
  const isBoardSearch = useAppSelector(boardSearchPopupEnabledSelector);
  const searchState = useBoardSearchState();

  // The panel is loaded ahead of the shortcut, so that the first letters find the field; but the board comes first.
  useEffect(() => {
    const timer = setTimeout(
      (isBoardSearch ? LoadableBoardSearchPanel : LoadableElementSearchPopup).preload,
      PRELOAD_DELAY,
    );
    return () => clearTimeout(timer);
  }, [isBoardSearch]);

  return (
    <HeaderUtil className={isBoardSearch ? 'BoardSearchUtil' : 'ElementSearchUtil'}>
      <HeaderUtilPopupButton
        className="button-search"
        label="Search"
        shortcut={SHORTCUT}
        popupId={PopupId.SEARCH}
        stayActivePredicate={boardSearchPopupStayActivePredicate}
      >
        <Icon name="nav-search" />
      </HeaderUtilPopupButton>
      <PopupPanel popupId={PopupId.SEARCH} className="BoardSearchPopup">
        {isBoardSearch ? (
          <LoadableBoardSearchPanel searchState={searchState} />
        ) : (
          <LoadableElementSearchPopup text={searchState.searchText} onTextChange={searchState.setSearchText} />
        )}
      </PopupPanel>
    </HeaderUtil>
  );
}
