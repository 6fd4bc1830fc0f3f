import { sheetConfig } from './sheetConfig.ts';
import { SHEET_CLOSE, SHEET_OPEN, SHEET_UPDATE_ACTIVE_SNAP_POINT } from './sheetConstants.ts';
import type { SheetType } from './sheetTypes.ts';

/** An instance id makes several sheets of one kind independent. */
export const openSheet = (sheetId: SheetType, instanceId?: string) =>
  ({ type: SHEET_OPEN, sheetId, instanceId, config: sheetConfig[sheetId] }) as const;

export const closeSheet = (sheetId: SheetType, instanceId?: string) =>
  ({ type: SHEET_CLOSE, sheetId, instanceId }) as const;

export const updateSheetActiveSnapPoint = (activeSnapPoint: number, sheetId: SheetType, instanceId?: string) =>
  ({ type: SHEET_UPDATE_ACTIVE_SNAP_POINT, sheetId, instanceId, activeSnapPoint }) as const;

export type SheetAction = ReturnType<typeof openSheet | typeof closeSheet | typeof updateSheetActiveSnapPoint>;
