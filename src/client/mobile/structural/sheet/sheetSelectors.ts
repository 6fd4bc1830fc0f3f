import type { RootState } from '#client/store/storeTypes.ts';
import type { SheetState, SheetType } from './sheetTypes.ts';

export const getSheetKey = (sheetId: SheetType, instanceId?: string) =>
  instanceId ? `${sheetId}-${instanceId}` : sheetId;

export const getSheetsState = (state: RootState) => state.get('app').get('sheet');

const getSheetState = (sheetId: SheetType, instanceId?: string) => (state: RootState) =>
  getSheetsState(state)[getSheetKey(sheetId, instanceId)];

export const getIsSheetOpen = (sheetId: SheetType, instanceId?: string) => (state: RootState) =>
  getSheetState(sheetId, instanceId)(state)?.active ?? false;

export const getSheetActiveSnapPoint = (sheetId: SheetType, instanceId?: string) => (state: RootState) =>
  getSheetState(sheetId, instanceId)(state)?.activeSnapPoint ?? 0;

export const getAnyMatchingSheetOpen = (matches: (sheet: SheetState) => boolean) => (state: RootState) =>
  Object.values(getSheetsState(state)).some(matches);
