import { sumBy } from 'es-toolkit';
import { COLLAPSE_ORDER, MetaToolIds, TOOL_SPACING } from '../config/toolbarToolConfigConstants.ts';
import { META_TOOLS } from '../config/toolDefinitions/toolbarMetaToolConfig.ts';
import type { ToolbarItem, ToolbarList, ToolbarSizeName, ToolbarToolDefinition } from '../toolbarTypes.ts';
import { getToolbarItemUID } from './toolbarAvailableToolsUtils.ts';

type ListedTools = Pick<ToolbarList, 'id' | 'items'>;

const getCollapseOrder = (tool: ToolbarToolDefinition) => tool.collapseOrder ?? COLLAPSE_ORDER.DEFAULT;
const isMoreTool = ({ id }: ToolbarToolDefinition) => id === MetaToolIds.MORE;

export const getRowHeight = ({ height }: Pick<ToolbarToolDefinition, 'height'>, sizeName: ToolbarSizeName) =>
  height ? height[sizeName] + TOOL_SPACING[sizeName] : 0;

/** The More tool stands where the list has it, else last, and only while it holds something. */
function arrange({ id, items }: ListedTools, collapsed: readonly ToolbarItem[]): ToolbarItem[] {
  const shown = items.filter((item) => !collapsed.includes(item));
  const moved = items.filter((item) => collapsed.includes(item) && item.collapseBehavior !== 'hide');
  if (moved.length === 0) return shown.filter((item) => !isMoreTool(item));

  const withMore = shown.some(isMoreTool)
    ? shown
    : [...shown, { ...META_TOOLS.META_MORE, uid: getToolbarItemUID(MetaToolIds.MORE, id) }];
  return withMore.map((item) =>
    isMoreTool(item) ? { ...item, toolSettings: { ...item.toolSettings, items: moved } } : item,
  );
}

/**
 * The items to draw in that height. Among tools of one collapse order, the lowest in the list leaves first. The tool
 * with the id `keptId` stays in any case.
 */
export function collapseToolbarList(
  list: ListedTools,
  availableHeight: number,
  sizeName: ToolbarSizeName,
  keptId?: string,
) {
  const leavingOrder = list.items
    .filter((item) => getCollapseOrder(item) !== COLLAPSE_ORDER.NEVER && item.id !== keptId)
    .reverse()
    .sort((a, b) => getCollapseOrder(b) - getCollapseOrder(a));
  const alwaysCollapsed = leavingOrder.filter((item) => getCollapseOrder(item) === COLLAPSE_ORDER.ALWAYS);

  for (let count = alwaysCollapsed.length; count < leavingOrder.length; count++) {
    const items = arrange(list, leavingOrder.slice(0, count));
    if (sumBy(items, (item) => getRowHeight(item, sizeName)) <= availableHeight) return items;
  }
  return arrange(list, leavingOrder);
}
