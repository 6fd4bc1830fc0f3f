import type { AppThunk } from '../../store/storeTypes.ts';
import {
  DEFAULT_POPUP_PREDICATE,
  POPUP_CLOSE,
  POPUP_OPEN,
  POPUP_TOGGLE,
  POPUPS_BY_SECTION,
  type PopupSection,
  type PopupStayOpenPredicate,
} from './popupConstants.ts';
import { activePopupSelector } from './popupOpenSelector.ts';

export const openPopup = (popupId: string, predicateFn: PopupStayOpenPredicate | null = DEFAULT_POPUP_PREDICATE) =>
  ({ type: POPUP_OPEN, popupId, predicateFn }) as const;

export const togglePopup = (popupId: string, predicateFn: PopupStayOpenPredicate | null = DEFAULT_POPUP_PREDICATE) =>
  ({ type: POPUP_TOGGLE, popupId, predicateFn }) as const;

/** Closes every popup, unless `closeAll` is false. */
export const closePopup = (popupId: string, closeAll = true) => ({ type: POPUP_CLOSE, popupId, closeAll }) as const;

const closeMultiplePopups = (popupIds: string[]) => ({ type: POPUP_CLOSE, popupIds }) as const;

export type PopupAction = ReturnType<
  typeof openPopup | typeof togglePopup | typeof closePopup | typeof closeMultiplePopups
>;

/** Closes all popups, when that one is open. */
export const closePopupIfOpen =
  (popupId: string): AppThunk =>
  (dispatch, getState) => {
    if (activePopupSelector(getState()).has(popupId)) dispatch(closePopup(popupId));
  };

export const closeAllPopupsIfRequired = (): AppThunk => (dispatch, getState) => {
  if (!activePopupSelector(getState()).isEmpty()) dispatch(closePopup(''));
};

export const closePopupsMatching =
  ({ predicateFn }: { predicateFn: (popupId: string) => boolean }): AppThunk =>
  (dispatch, getState) => {
    const popupIds = [...activePopupSelector(getState()).keys()].filter((popupId) => predicateFn(popupId));
    if (popupIds.length > 0) dispatch(closeMultiplePopups(popupIds));
  };

type SectionClose = { section: PopupSection; excludedIds?: readonly string[] };

export const closePopupsInSection = ({ section, excludedIds = [] }: SectionClose) =>
  closePopupsMatching({ predicateFn: (id) => POPUPS_BY_SECTION[section].includes(id) && !excludedIds.includes(id) });
