import { isPopupCloseCheck } from '../../components/popupPanel/popupActiveReducer.ts';
import type { PopupStayOpenPredicate } from '../../components/popupPanel/popupConstants.ts';

/** The user may go to another board, and carry things there, while the popup is open. */
export const staysOpen: PopupStayOpenPredicate = (_activePopups, action) => isPopupCloseCheck(action);
