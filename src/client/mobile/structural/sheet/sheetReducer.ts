import { omit, pickBy } from 'es-toolkit';
import { isPopupCloseCheck } from '#client/components/popupPanel/popupActiveReducer.ts';
import { LOCATION_CHANGE } from '#client/routing/routingConstants.ts';
import type { SheetAction } from './sheetActions.ts';
import { SHEET_CLOSE, SHEET_OPEN, SHEET_UPDATE_ACTIVE_SNAP_POINT } from './sheetConstants.ts';
import { getSheetKey } from './sheetSelectors.ts';
import type { SheetState, SheetsState } from './sheetTypes.ts';

const staysOpen = (sheet: SheetState) => Boolean(sheet.config?.stayActiveOnLocationChange);

export function sheetReducer(
  state: SheetsState = {},
  action: SheetAction | { type: typeof LOCATION_CHANGE },
): SheetsState {
  switch (action.type) {
    case SHEET_OPEN: {
      const { sheetId, instanceId, config } = action;
      const key = getSheetKey(sheetId, instanceId);
      if (!sheetId || state[key]) return state;
      return { ...state, [key]: { active: true, sheetId, activeSnapPoint: 0, config } };
    }
    case SHEET_CLOSE: {
      const key = getSheetKey(action.sheetId, action.instanceId);
      return state[key] ? omit(state, [key]) : state;
    }
    case SHEET_UPDATE_ACTIVE_SNAP_POINT: {
      const { sheetId, instanceId, activeSnapPoint } = action;
      const key = getSheetKey(sheetId, instanceId);
      const sheet = state[key];
      if (!sheet || sheet.activeSnapPoint === activeSnapPoint) return state;
      return { ...state, [key]: { ...sheet, activeSnapPoint } };
    }
    case LOCATION_CHANGE:
      return !isPopupCloseCheck(action) || Object.values(state).every(staysOpen)
        ? state
        : (pickBy(state, staysOpen) as SheetsState);
    default:
      return state;
  }
}
