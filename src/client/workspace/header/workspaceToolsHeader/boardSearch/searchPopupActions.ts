import { closePopupsInSection, openPopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId, PopupSection, type PopupStayOpenPredicate } from '#client/components/popupPanel/popupConstants.ts';
import { LOCATION_CHANGE } from '#client/routing/routingConstants.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';

export const SEARCH_FIELD_ID = 'board-search-field';

/** The search stays open while its results lead from board to board. */
export const boardSearchPopupStayActivePredicate: PopupStayOpenPredicate = (_activePopups, { type }) =>
  type === LOCATION_CHANGE || type === USER_NAVIGATE;

export const openSearch = (): AppThunk => (dispatch) => {
  dispatch(closePopupsInSection({ section: PopupSection.HEADER, excludedIds: [PopupId.SEARCH] }));
  dispatch(openPopup(PopupId.SEARCH, boardSearchPopupStayActivePredicate));
  // The search stays open after a choice. What is typed now is the next one.
  const field = document.getElementById(SEARCH_FIELD_ID) as HTMLInputElement | null;
  field?.focus();
  field?.select();
};
