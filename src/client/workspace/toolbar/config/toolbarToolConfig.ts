import { META_TOOLS } from './toolDefinitions/toolbarMetaToolConfig.ts';
import { TEXT_TOOLS } from './toolDefinitions/toolbarTextToolConfig.ts';

/** What element types make their lists from. The creation tools have a table of their own. */
export const TOOLBAR_TOOLS = { ...TEXT_TOOLS, ...META_TOOLS };

const { TEXT_BOLD, TEXT_ITALIC, TEXT_STRIKETHROUGH, TEXT_BULLET_LIST, TEXT_ORDERED_LIST, TEXT_CENTERED } = TEXT_TOOLS;
const MARK_TOOLS = [TEXT_BOLD, TEXT_ITALIC, TEXT_STRIKETHROUGH];

export const TOOL_SETS = {
  TEXT_EDITING_INLINE: MARK_TOOLS,
  TEXT_EDITING_INLINE_AND_BLOCK: [...MARK_TOOLS, TEXT_BULLET_LIST, TEXT_ORDERED_LIST, TEXT_CENTERED],
  TEXT_EDITING_CAPTION: [...MARK_TOOLS, TEXT_CENTERED],
};
