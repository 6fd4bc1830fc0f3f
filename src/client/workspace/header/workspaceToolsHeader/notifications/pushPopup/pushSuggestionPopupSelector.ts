import {
  getShowOneTrustBanner,
  isOneTrustError,
  isOneTrustInitialised,
} from '../../../../../app/oneTrust/oneTrustSelectors.ts';
import { getIsModalOpen } from '../../../../../components/modal/modalSelector.ts';
import { activePopupSelector } from '../../../../../components/popupPanel/popupOpenSelector.ts';
import { NOTIFICATION_PERMISSIONS } from '../../../../../notifications/push/pushNotificationsConstants.ts';
import { getPushNotificationsPermission } from '../../../../../notifications/push/pushNotificationsManager.ts';
import type { RootState } from '../../../../../store/storeTypes.ts';
import { getUsers } from '../../../../../user/usersSelector.ts';
import { getHasPushBeenPermanentlyDismissed } from './pushSuggestionService.ts';

export const getPushAlreadySuggestedThisSession = (state: RootState) =>
  state.get('app').get('popup').get('pushSuggestion').get('alreadySuggestedThisSession');

export const getShouldShowSuggestionsPopup = (state: RootState) =>
  !getPushAlreadySuggestedThisSession(state) &&
  getPushNotificationsPermission() === NOTIFICATION_PERMISSIONS.default &&
  !getHasPushBeenPermanentlyDismissed() &&
  activePopupSelector(state).isEmpty() &&
  !getIsModalOpen(state) &&
  // A user who knows nobody else gets no notifications.
  getUsers(state).size > 1 &&
  (isOneTrustInitialised(state) || isOneTrustError(state)) &&
  !getShowOneTrustBanner(state);
