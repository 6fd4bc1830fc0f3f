import { MoreTool } from '../../components/moreTool/MoreTool.tsx';
import { ToolSeparator } from '../../components/ToolSeparator.tsx';
import type { ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, COLLAPSE_ORDER, MetaToolIds, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';

const META_TOOL = { collapseOrder: COLLAPSE_ORDER.NEVER, appModeAvailability: ALL_APP_MODES } as const;
const UNSEEN_TOOL = { ...META_TOOL, collapseBehavior: 'hide', component: () => null } as const;

export const META_TOOLS = {
  META_MORE: {
    ...META_TOOL,
    id: MetaToolIds.MORE,
    name: 'More',
    height: TOOL_HEIGHT.SQUARE,
    multiSelect: true,
    component: MoreTool,
    toolSettings: { groupSize: 3, items: [] },
  },
  META_DIVIDER: {
    ...META_TOOL,
    id: MetaToolIds.DIVIDER,
    name: 'Divider',
    height: { large: 1, medium: 1, small: 1 },
    multiSelect: true,
    collapseBehavior: 'hide',
    component: ToolSeparator,
  },
  /** This tool keeps a base list from being empty, and so from falling back. */
  META_FAKE_TOOL: { ...UNSEEN_TOOL, id: MetaToolIds.FAKE_TOOL, name: 'Fake Tool', permissionPredicate: () => 0 },
  META_HIDE_TOOLBAR: { ...UNSEEN_TOOL, id: MetaToolIds.HIDE_TOOLBAR, name: 'Empty Tool' },
} satisfies Record<string, ToolbarToolDefinition>;
