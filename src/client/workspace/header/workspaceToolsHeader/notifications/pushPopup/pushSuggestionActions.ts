import { openPopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { PUSH_NOTIFICATIONS_SUGGESTION_SHOWN } from './pushSuggestionConstants.ts';
import { getShouldShowSuggestionsPopup } from './pushSuggestionPopupSelector.ts';

export const pushSuggestionPopupShown = () => ({ type: PUSH_NOTIFICATIONS_SUGGESTION_SHOWN }) as const;

export const suggestPushNotifications = (): AppThunk => (dispatch, getState) => {
  if (!getShouldShowSuggestionsPopup(getState())) return;
  dispatch(pushSuggestionPopupShown());
  dispatch(openPopup(PopupId.PUSH_SUGGESTION));
};
