import { COLUMN_DEFAULT_HEIGHT_IN_GRID_UNIT } from '#common/columns/columnConstants.ts';
import { registerColumn } from '#common/columns/index.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getCollapsed } from '#common/elements/utils/elementPropertyUtils.ts';
import { isPlatformMac } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { ColumnContainer } from './ColumnContainer.tsx';
import { ReadOnlyColumnContainer } from './ReadOnlyColumnContainer.tsx';

/** The height in grid units, as the style sheet sets it. */
const HEADER_HEIGHT = 4.4;

export const registerColumnViews = () =>
  registerColumn({
    containerComponent: ColumnContainer,
    presentationalComponent: ReadOnlyColumnContainer,
    mainEditorKey: ElementType.COLUMN_TYPE,
    creationTool: 'ELEMENT_COLUMN',
    earlyTyping: null,
    estimateHeight: (element) => (getCollapsed(element) ? HEADER_HEIGHT : COLUMN_DEFAULT_HEIGHT_IN_GRID_UNIT),
    tooltip: isPlatformMac(platformSingleton) ? '⌃⌘G' : 'Ctrl+Alt+G',
    tools: { selected: [TOOLBAR_TOOLS.COLOR, ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT] },
  });
