import { CollapsableTools } from '#client/workspace/toolbar/collapsableTools/CollapsableTools.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '#client/workspace/toolbar/config/toolbarToolConfig.ts';
import type { ToolbarToolDefinition, ToolListProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { getToolbarItemUID } from '#client/workspace/toolbar/utils/toolbarAvailableToolsUtils.ts';
import { getRowHeight } from '#client/workspace/toolbar/utils/toolbarCollapseUtils.ts';
import { ToolbarItemsList } from '../../ToolbarItemsList.tsx';

const TOOLS_ID = 'text';

const toItem = (tool: ToolbarToolDefinition) => ({ ...tool, uid: getToolbarItemUID(tool.id, TOOLS_ID) });

const { TEXT_BLOCK_STYLES, TEXT_CENTERED, TEXT_ORDERED_LIST, TEXT_BULLET_LIST, TEXT_STRIKETHROUGH } = TOOLBAR_TOOLS;
const STYLE_TOOL = toItem(TEXT_BLOCK_STYLES);
const TOOLS = TOOL_SETS.TEXT_EDITING_INLINE_AND_BLOCK.map(toItem).filter(({ id }) => id !== STYLE_TOOL.id);
const TOOL_IDS = TOOLS.map(({ id }) => id);
const TOOLS_CONFIG = Object.fromEntries(
  TOOLS.map((item) => [item.id, { item, component: item.component, height: item.height }]),
);
const COLLAPSE_ORDER = [TEXT_CENTERED, TEXT_ORDERED_LIST, TEXT_BULLET_LIST, TEXT_STRIKETHROUGH].map(({ id }) => id);

type Props = ToolListProps & {
  /** In pixels, for the whole column. */
  availableHeight: number;
};

/** The text tools beside a document in the block editor: the styles, and below them as many others as fit. */
export function RichTextToolList({ availableHeight, ...listProps }: Props) {
  return (
    <>
      <ToolbarItemsList {...listProps} items={[STYLE_TOOL]} />
      <CollapsableTools
        {...listProps}
        toolsId={TOOLS_ID}
        availableTools={TOOL_IDS}
        collapseOrder={COLLAPSE_ORDER}
        toolsConfig={TOOLS_CONFIG}
        availableHeight={availableHeight}
        unavailableHeight={getRowHeight(STYLE_TOOL, listProps.gridSizeName)}
      />
    </>
  );
}
