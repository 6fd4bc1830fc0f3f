import type { AppThunk } from '../store/storeTypes.ts';
import { type FocusSection, SET_FOCUS_SECTION } from './focusConstants.ts';
import { getCurrentFocus } from './focusSelector.ts';

export const setFocusSection =
  (section: FocusSection): AppThunk =>
  (dispatch, getState) => {
    if (getCurrentFocus(getState()) !== section) dispatch({ type: SET_FOCUS_SECTION, section });
  };
