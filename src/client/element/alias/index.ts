import { registerAlias } from '#common/alias/index.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { Alias, AliasPresentational } from './Alias.tsx';

export const registerAliasViews = () =>
  registerAlias({
    containerComponent: Alias,
    presentationalComponent: AliasPresentational,
    tools: { selected: [TOOLBAR_TOOLS.COLOR, TOOLBAR_TOOLS.ICON, ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT] },
  });
