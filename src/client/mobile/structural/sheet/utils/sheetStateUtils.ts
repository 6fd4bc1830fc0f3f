import { type SheetState, SheetType } from '../sheetTypes.ts';

/** The sheets that open from the list behind the toolbar's "more" button. */
const MORE_TOOLS_SHEETS: readonly SheetType[] = [
  SheetType.AccountSettings,
  SheetType.SearchTool,
  SheetType.Notifications,
  SheetType.Trash,
];

const isElementEditorSheet = (sheet: SheetState) => Boolean(sheet.config?.containsElementEditor);

export const isNotElementEditorSheet = (sheet: SheetState) => !isElementEditorSheet(sheet);

export const isMoreToolsSheet = (sheet: SheetState) => MORE_TOOLS_SHEETS.includes(sheet.sheetId);
