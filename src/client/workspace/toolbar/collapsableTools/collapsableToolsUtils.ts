import type { ComponentType } from 'react';
import type { GridSizeName } from '#client/utils/grid/gridConstants.ts';
import { MORE_TOOL } from '../config/primaryToolsConstants.ts';
import type { ToolbarItem, ToolListProps, ToolViewProps } from '../toolbarTypes.ts';

export type ColumnToolProps = ToolListProps & {
  toolName: string;
  toolsId: string;
  toolsConfig: ToolsConfig;
  collapsedTools: readonly string[];
};

type ToolEntry = {
  component?: ComponentType<ToolViewProps>;
  /** Given to the component. */
  item?: ToolbarItem;
  height?: Partial<Record<GridSizeName, number>>;
  alwaysVisiblePredicate?: (toolsConfig: ToolsConfig) => boolean;
  alwaysCollapsed?: boolean;
  /** Dropped when it does not fit, rather than moved into the More tool. */
  hideWhenCollapsed?: boolean;
};

/** By tool name. The entry `default` stands in for what a tool's own entry lacks. */
type ToolsConfig = Partial<Record<string, ToolEntry>>;

export type ToolColumn = {
  /** In display order. `MORE_TOOL` among them places the More tool; without it that comes last. */
  availableTools: readonly string[];
  /** The first to collapse comes first. Tools that are not named collapse after all that are. */
  collapseOrder?: readonly string[];
  toolsConfig: ToolsConfig;
  gridSizeName: GridSizeName;
  availableHeight?: number;
  /** The part of the height that other content takes. */
  unavailableHeight?: number;
};

const MORE_TOOL_HEIGHTS = { small: 32, medium: 37, large: 41, mobile: 41 };

function getToolHeight(toolName: string, { toolsConfig, gridSizeName }: ToolColumn) {
  const height = toolsConfig[toolName]?.height?.[gridSizeName] || toolsConfig.default?.height?.[gridSizeName] || 0;
  return height + (gridSizeName === 'small' ? 13 : 18);
}

/** The order in which tools are offered room. */
const calculateAvailableToolsCollapsibleOrder = ({ availableTools, collapseOrder = [] }: ToolColumn) => [
  ...availableTools.filter((toolName) => !collapseOrder.includes(toolName)),
  ...collapseOrder.filter((toolName) => availableTools.includes(toolName)).reverse(),
];

/** In display order. Once a tool has not fitted, no later one is let in, however small. */
export function getVisibleTools(column: ToolColumn): string[] {
  const { availableTools, toolsConfig, gridSizeName, availableHeight = 0, unavailableHeight = 0 } = column;
  const moreToolHeight = availableTools.includes(MORE_TOOL) ? 0 : MORE_TOOL_HEIGHTS[gridSizeName];
  let room = availableHeight - unavailableHeight - moreToolHeight;
  let isFull = false;
  const visible = new Set<string>();

  for (const toolName of calculateAvailableToolsCollapsibleOrder(column)) {
    const entry = toolsConfig[toolName] ?? toolsConfig.default;
    const height = getToolHeight(toolName, column);
    if (!entry?.alwaysVisiblePredicate?.(toolsConfig)) {
      if (entry?.alwaysCollapsed) continue;
      isFull ||= height >= room;
      if (isFull) continue;
    }
    visible.add(toolName);
    room -= height;
  }
  return availableTools.filter((toolName) => visible.has(toolName));
}
