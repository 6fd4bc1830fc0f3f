import { lazyView } from '#client/routing/lazyView.tsx';
import type { ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';

const loadTools = async () =>
  (await import('../../components/selectionTools/tableTools/tableTools.ts')).TABLE_TOOL_VIEWS;

const tableTool = <Id extends string>(
  id: Id,
  name: string,
  view: keyof Awaited<ReturnType<typeof loadTools>>,
  shortcut?: string[],
) =>
  ({
    id,
    name,
    shortcut,
    height: TOOL_HEIGHT.SQUARE,
    appModeAvailability: ALL_APP_MODES,
    component: lazyView(loadTools, view),
  }) satisfies ToolbarToolDefinition;

/** The tools for the cells of a table that is being edited, in the order of the toolbar. */
export const TABLE_CELL_TOOLS = [
  tableTool('TABLE_CELL_TEXT_STYLES', 'Text style', 'CellTextStyleTool'),
  tableTool('TABLE_CELL_TYPE', 'Cell type', 'CellTypeTool'),
  tableTool('TABLE_CELL_COLOR', 'Cell color', 'TableCellColorTool'),
  tableTool('TABLE_CELL_FORMULA', 'Formula', 'TableCellFormulaTool'),
  tableTool('TABLE_CELL_ALIGNMENT', 'Alignment', 'TableCellAlignmentTool'),
  tableTool('TABLE_ADD_COLUMN', 'Add column', 'AddColumnTool', ['alt', '→']),
  tableTool('TABLE_ADD_ROW', 'Add row', 'AddRowTool', ['alt', '↓']),
];
