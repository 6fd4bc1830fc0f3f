import { getShowCaption, getShowTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { registerTable } from '#common/table/index.ts';
import { getRowCount, getTableContent } from '#common/table/tableCellDataPropertyUtils.ts';
import { TABLE_DEFAULT_ROW_HEIGHT, TABLE_EDITOR_KEYS } from '#common/table/tableConstants.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { TABLE_CELL_TOOLS } from '../../workspace/toolbar/config/toolDefinitions/toolbarTableToolConfig.ts';
import { LoadableTable, LoadableTableContainer } from './loadableTableViews.ts';

// These heights are in grid units.
const TITLE_HEIGHT = 6;
const CAPTION_HEIGHT = 4;

const { TITLE, CAPTION, TEXT_HYPERLINK } = TOOLBAR_TOOLS;

export const registerTableViews = () =>
  registerTable({
    containerComponent: LoadableTableContainer,
    presentationalComponent: LoadableTable,
    mainEditorKey: TABLE_EDITOR_KEYS.GRID,
    creationTool: 'ELEMENT_TABLE',
    estimateHeight: (table) =>
      getRowCount(getTableContent(table)?.data) * TABLE_DEFAULT_ROW_HEIGHT +
      (getShowTitle(table) ? TITLE_HEIGHT : 0) +
      (getShowCaption(table) ? CAPTION_HEIGHT : 0),
    earlyTyping: {
      [TABLE_EDITOR_KEYS.GRID]: {
        loadSave: async () => (await import('./tableActions.ts')).enterTexts,
      },
    },
    tools: {
      selected: [TITLE, CAPTION, ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT],
      'editing_TABLE-GRID': TABLE_CELL_TOOLS,
      'editing_TABLE-CELL': TABLE_CELL_TOOLS,
      'editingRange_TABLE-CELL': TOOL_SETS.TEXT_EDITING_INLINE.filter((tool) => tool !== TEXT_HYPERLINK),
      'editing_TABLE-TITLE': [TITLE, CAPTION],
      editing_CAPTION: TOOL_SETS.TEXT_EDITING_CAPTION,
    },
  });
