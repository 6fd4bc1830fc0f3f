export const SheetType = {
  Inbox: 'Inbox',
  Document: 'Document',
  Notifications: 'Notifications',
  Sharing: 'Sharing',
  CanvasContextMenu: 'CanvasContextMenu',
  QuickAddMenu: 'QuickAddMenu',
  AccountSettings: 'AccountSettings',
  BoardEditorPermission: 'BoardEditorPermission',
  ContextMenuTool: 'ContextMenuTool',
  TextStyleRichTextTool: 'TextStyleRichTextTool',
  ColorTool: 'ColorTool',
  IconTool: 'IconTool',
  ReactionTool: 'ReactionTool',
  ElementReactionTool: 'ElementReactionTool',
  DueDateTool: 'DueDateTool',
  SearchTool: 'SearchTool',
  Trash: 'Trash',
  Presentation: 'Presentation',
  ColorDisplayTool: 'ColorDisplayTool',
  LineWeightTool: 'LineWeightTool',
  CellTypeTool: 'CellTypeTool',
  TableCellAlignmentTool: 'TableCellAlignmentTool',
  Auth: 'Auth',
  SegmentPicker: 'SegmentPicker',
  EmailVerificationSuccess: 'EmailVerificationSuccess',
  EmailVerificationRequired: 'EmailVerificationRequired',
  RouteModal: 'RouteModal',
  Error: 'Error',
  ReportContent: 'ReportContent',
} as const;
export type SheetType = (typeof SheetType)[keyof typeof SheetType];

export type SheetConfig = {
  /** The sheet's content keeps its height when the on-screen keyboard comes up. */
  containsElementEditor?: boolean;
  stayActiveOnLocationChange?: boolean;
  /** A route opens the sheet, so a step back leaves it as any other page. */
  hasAddress?: boolean;
  /** The element that the sheet acts on is brought into view above it. */
  scrollToElementOnOpen?: boolean;
};

/** A sheet that is not open has no record. */
export type SheetState = {
  active: true;
  sheetId: SheetType;
  /** The share of the window's height that the sheet covers at rest; 0 until it has been measured. */
  activeSnapPoint: number;
  config?: SheetConfig;
};

export type SheetsState = Readonly<Record<string, SheetState>>;
