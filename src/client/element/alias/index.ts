import { registerAlias } from '#common/alias/index.ts';
import { DEFAULT_ICON_VIEW_HEIGHT, DEFAULT_ICON_VIEW_WIDTH } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { Alias, AliasPresentational } from './Alias.tsx';

export const registerAliasViews = () =>
  registerAlias({
    containerComponent: Alias,
    presentationalComponent: AliasPresentational,
    estimateHeight: () => DEFAULT_ICON_VIEW_HEIGHT,
    mainEditorKey: ElementType.ALIAS_TYPE,
    creationTool: null,
    earlyTyping: null,
    defaultWidth: DEFAULT_ICON_VIEW_WIDTH,
    tools: { selected: [TOOLBAR_TOOLS.COLOR, TOOLBAR_TOOLS.ICON, ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT] },
  });
