import { useEffect } from 'react';
import { ONBOARDING_EDUCATION_CODES } from '#common/users/userEducationConstants.ts';
import { ModalCloseButton } from '../../../../../components/modal/ModalCloseButton.tsx';
import { PopupPanel } from '../../../../../components/popupPanel/PopupPanel.tsx';
import { closePopup, openPopup } from '../../../../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../../../../components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '../../../../../components/popupPanel/popupOpenSelector.ts';
import { SuggestionPopupContent } from '../../../../../components/popupPanel/types/popupLayouts.tsx';
import { lazyView } from '../../../../../routing/lazyView.tsx';
import { useAppDispatch, useAppSelector } from '../../../../../store/storeHooks.ts';
import type { AppThunk } from '../../../../../store/storeTypes.ts';
import { getThemeIsDarkMode } from '../../../../../theme/themeSelector.ts';
import { isBrowserThemeDarkMode } from '../../../../../theme/themeService.ts';
import { useEscapeLayer } from '../../../../../utils/keyboard/useEscapeLayer.ts';
import {
  localStorageService,
  trySetLocalStorageItem,
} from '../../../../../utils/services/localStorage/localStorage.ts';
import { hasCurrentUserSeen } from '../../../../onboarding/onboardingSelector.ts';
import './DarkModeSuggestionPopup.scss';

const DARK_MODE_SUGGESTION_SHOWN_KEY = 'quorvine.dark_mode.suggested';

const ThemeSettingsSection = lazyView(
  () => import('../../../../../user/account/accountModal/appearance/ThemeSettingsSection.tsx'),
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
