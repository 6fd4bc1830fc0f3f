import {
  getShowOneTrustBanner,
  isOneTrustError,
  isOneTrustInitialised,
} from '#client/app/oneTrust/oneTrustSelectors.ts';
import { getIsModalOpen } from '#client/components/modal/modalSelector.ts';
import { activePopupSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { NOTIFICATION_PERMISSIONS } from '#client/notifications/push/pushNotificationsConstants.ts';
import { getPushNotificationsPermission } from '#client/notifications/push/pushNotificationsManager.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getUsers } from '#client/user/usersSelector.ts';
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
