import { useEffect } from 'react';
import { ModalCloseButton } from '#client/components/modal/ModalCloseButton.tsx';
import { PopupPanel } from '#client/components/popupPanel/PopupPanel.tsx';
import { closePopup, openPopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { SuggestionPopupContent } from '#client/components/popupPanel/types/popupLayouts.tsx';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { getThemeIsDarkMode } from '#client/theme/themeSelector.ts';
import { isBrowserThemeDarkMode } from '#client/theme/themeService.ts';
import { useEscapeLayer } from '#client/utils/keyboard/useEscapeLayer.ts';
import { localStorageService, trySetLocalStorageItem } from '#client/utils/services/localStorage/localStorage.ts';
import { hasCurrentUserSeen } from '#client/workspace/onboarding/onboardingSelector.ts';
import { ONBOARDING_EDUCATION_CODES } from '#common/users/userEducationConstants.ts';
import './DarkModeSuggestionPopup.scss';

const DARK_MODE_SUGGESTION_SHOWN_KEY = 'quorvine.dark_mode.suggested';

const ThemeSettingsSection = lazyView(
  () => import('#client/user/account/accountModal/appearance/ThemeSettingsSection.tsx'),
  'ThemeSettingsSection',
);

const getHasShownDarkModeSuggestion = () => localStorageService.getItem(DARK_MODE_SUGGESTION_SHOWN_KEY);
const setHasShownDarkModeSuggestion = () => trySetLocalStorageItem(DARK_MODE_SUGGESTION_SHOWN_KEY, 'true');

const staysUntilClosed = () => true;

/** Suggests the dark theme once per device, if the system is dark and the tour over. Who sees it needs no advice. */
const suggestDarkMode = (): AppThunk => (dispatch, getState) => {
  if (!hasCurrentUserSeen(getState(), ONBOARDING_EDUCATION_CODES.DESKTOP_ONBOARDING)) return;
  if (!isBrowserThemeDarkMode() || getHasShownDarkModeSuggestion()) return;
  setHasShownDarkModeSuggestion();
  if (!getThemeIsDarkMode(getState())) dispatch(openPopup(PopupId.DARK_MODE_SUGGESTION, staysUntilClosed));
};

export function DarkModeSuggestionPopup() {
  const dispatch = useAppDispatch();
  const isOpen = useAppSelector(popupOpenSelector(PopupId.DARK_MODE_SUGGESTION));
  const close = () => dispatch(closePopup(PopupId.DARK_MODE_SUGGESTION, false));

  useEffect(() => dispatch(suggestDarkMode()), [dispatch]);
  // A press beside the popup leaves it open, as it opened by itself.
  useEscapeLayer(isOpen, close);

  return (
    <PopupPanel popupId={PopupId.DARK_MODE_SUGGESTION} className="DarkModeSuggestionPopup" padded stayOpen>
      <SuggestionPopupContent>
        <ModalCloseButton close={close} />
        <div className="body">
          <h3 className="message">Change colour scheme?</h3>
          <ThemeSettingsSection />
        </div>
      </SuggestionPopupContent>
    </PopupPanel>
  );
}
