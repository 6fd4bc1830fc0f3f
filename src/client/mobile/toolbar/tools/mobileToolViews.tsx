import type { ComponentType } from 'react';
import { REACTION_SHEET } from '#client/components/emoji/popup/MobileReactionSheet.tsx';
import { MobileContextMenuTool } from '#client/workspace/toolbar/components/selectionTools/contextMenuTool/MobileContextMenuTool.tsx';
import { MobileIconTool } from '#client/workspace/toolbar/components/selectionTools/iconTools/mobile/MobileIconTool.tsx';
import {
  type ToolbarPopupFrame,
  ToolbarPopupFrameContext,
} from '#client/workspace/toolbar/components/toolbarPopup/ToolbarPopup.tsx';
import type { TOOLBAR_TOOLS } from '#client/workspace/toolbar/config/toolbarToolConfig.ts';
import type { TABLE_CELL_TOOLS } from '#client/workspace/toolbar/config/toolDefinitions/toolbarTableToolConfig.ts';
import type { ToolbarItem, ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { usePauseEditorFocusWhileComponentRendered } from '../../boardsPage/editing/usePauseEditorFocusWhileComponentRendered.ts';
import { PopupSheet, type PopupSheetOptions } from '../../structural/sheet/PopupSheet.tsx';
import { SheetType } from '../../structural/sheet/sheetTypes.ts';
import { MobileOpenTool } from './MobileOpenTool.tsx';
import { MobileSelectMoreTool } from './MobileSelectMoreTool.tsx';

/** The desktop's tool, with its popup in a sheet. The keyboard, which would cover that, is down meanwhile. */
function withPopupSheet(options: PopupSheetOptions, name?: string) {
  const Frame: ToolbarPopupFrame = (props) => {
    usePauseEditorFocusWhileComponentRendered();
    return <PopupSheet {...options} {...props} />;
  };

  return function SheetTool({ item, ...props }: ToolViewProps) {
    return (
      <ToolbarPopupFrameContext value={Frame}>
        {item.component && <item.component {...props} item={{ ...item, name: name ?? item.name }} />}
      </ToolbarPopupFrameContext>
    );
  };
}

const MobileTextStyleRichTextTool = withPopupSheet({
  sheetId: SheetType.TextStyleRichTextTool,
  label: 'Text style',
  className: 'text-style-rich-text-tool',
  closingControls: '.TextStyleEntry',
});

const ROW_OF_CHOICES = { closingControls: '.Tool' };

type TableToolId = (typeof TABLE_CELL_TOOLS)[number]['id'];

/** Mobile views by tool id. They are not in the tools' own tables, so that the desktop layout loads none of them. */
const MOBILE_TOOL_VIEWS: Partial<Record<string, ComponentType<ToolViewProps>>> = {
  COLOR: withPopupSheet({ sheetId: SheetType.ColorTool, label: 'Color', className: 'color-tool' }, 'Color'),
  COLOR_DISPLAY: withPopupSheet({
    ...ROW_OF_CHOICES,
    sheetId: SheetType.ColorDisplayTool,
    label: 'Display',
    className: 'tool-row MobileColorDisplaySheet',
  }),
  ICON: MobileIconTool,
  LINE_WEIGHT: withPopupSheet({
    ...ROW_OF_CHOICES,
    sheetId: SheetType.LineWeightTool,
    label: 'Weight',
    className: 'tool-row MobileLineWeightSheet',
  }),
  MOBILE_CONTEXT_MENU: MobileContextMenuTool,
  MOBILE_OPEN: MobileOpenTool,
  MOBILE_SELECT_MORE: MobileSelectMoreTool,
  REACTION: withPopupSheet({ ...REACTION_SHEET, sheetId: SheetType.ReactionTool }, 'Reactions'),
  TABLE_CELL_ALIGNMENT: withPopupSheet({ sheetId: SheetType.TableCellAlignmentTool, label: 'Alignment' }),
  TABLE_CELL_COLOR: withPopupSheet({ sheetId: SheetType.ColorTool, label: 'Cell color' }),
  TABLE_CELL_TEXT_STYLES: withPopupSheet({ sheetId: SheetType.TextStyleRichTextTool, label: 'Text style' }),
  TABLE_CELL_TYPE: withPopupSheet({ sheetId: SheetType.CellTypeTool, label: 'Cell type' }),
  TEXT_BLOCK_STYLES: MobileTextStyleRichTextTool,
  TEXT_STYLES: MobileTextStyleRichTextTool,
} satisfies Partial<Record<keyof typeof TOOLBAR_TOOLS | TableToolId, unknown>>;

export const getMobileComponent = ({ id, component }: ToolbarItem) => MOBILE_TOOL_VIEWS[id] ?? component;
