import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

const UTIL_POPUP_IDS: readonly (string | undefined)[] = [
  PopupId.IMAGE_SEARCH,
  PopupId.SEARCH,
  PopupId.INSPIRATION,
  PopupId.HELP,
  PopupId.REMOTE_USERS,
  PopupId.NOTIFICATION,
  PopupId.NOTIFICATIONS,
  PopupId.QUICK_NOTES,
  PopupId.USER,
];

/** Whether the popup that has been open longest belongs to a control of the header. */
export const getIsUtilPopupOpened = (state: RootState) =>
  UTIL_POPUP_IDS.includes(activePopupSelector(state).keySeq().first());
