import { getShowOneTrustBanner } from '../../app/oneTrust/oneTrustSelectors.ts';
import { getIsModalOpen } from '../../components/modal/modalSelector.ts';
import { openPopup } from '../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { localStorageService, trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';
import { getPushNotificationsPermission } from './pushNotificationsManager.ts';

const SUGGESTED_KEY = 'quorvine.push.suggested';
const PERMANENTLY_DISMISSED_KEY = 'quorvine.push.dismissed_permanently';

let isSuggestedSinceStart = false;

export const getHasPushBeenSuggested = () => Boolean(localStorageService.getItem(SUGGESTED_KEY));
export const setPushHasBeenSuggested = () => trySetLocalStorageItem(SUGGESTED_KEY, 'true');
export const setPushHasBeenPermanentlyDismissed = () => trySetLocalStorageItem(PERMANENTLY_DISMISSED_KEY, 'true');

const getShouldShowSuggestionsPopup = (state: RootState) =>
  !isSuggestedSinceStart &&
  getPushNotificationsPermission() === 'default' &&
  !localStorageService.getItem(PERMANENTLY_DISMISSED_KEY) &&
  activePopupSelector(state).isEmpty() &&
  !getIsModalOpen(state) &&
  !getShowOneTrustBanner(state);

export const suggestPushNotifications = (): AppThunk => (dispatch, getState) => {
  if (!getShouldShowSuggestionsPopup(getState())) return;
  isSuggestedSinceStart = true;
  dispatch(openPopup(PopupId.PUSH_SUGGESTION));
};
