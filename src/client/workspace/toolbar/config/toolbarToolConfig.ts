import { ARRANGEMENT_TOOLS } from './toolDefinitions/toolbarArrangementToolConfig.ts';
import { COLOR_TOOLS } from './toolDefinitions/toolbarColorToolConfig.ts';
import { COMMENT_TOOLS } from './toolDefinitions/toolbarCommentToolConfig.ts';
import { DRAWING_TOOLS } from './toolDefinitions/toolbarDrawingToolConfig.ts';
import { LINE_TOOLS } from './toolDefinitions/toolbarLineToolConfig.ts';
import { MEDIA_TOOLS } from './toolDefinitions/toolbarMediaToolConfig.ts';
import { META_TOOLS } from './toolDefinitions/toolbarMetaToolConfig.ts';
import { TASK_TOOLS } from './toolDefinitions/toolbarTaskToolConfig.ts';
import { TEXT_TOOLS } from './toolDefinitions/toolbarTextToolConfig.ts';

/** What element types make their lists from. The creation tools have a table of their own. */
export const TOOLBAR_TOOLS = {
  ...TEXT_TOOLS,
  ...COLOR_TOOLS,
  ...COMMENT_TOOLS,
  ...MEDIA_TOOLS,
  ...LINE_TOOLS,
  ...DRAWING_TOOLS,
  ...TASK_TOOLS,
  ...ARRANGEMENT_TOOLS,
  ...META_TOOLS,
};

const { TEXT_BOLD, TEXT_ITALIC, TEXT_STRIKETHROUGH, TEXT_BULLET_LIST, TEXT_ORDERED_LIST, TEXT_CENTERED } = TEXT_TOOLS;
const { TEXT_STYLES, TEXT_BLOCK_STYLES, TEXT_HYPERLINK } = TEXT_TOOLS;
const MARK_TOOLS = [TEXT_BOLD, TEXT_ITALIC, TEXT_STRIKETHROUGH];

export const TOOL_SETS = {
  MULTI_SELECT_ARRANGEMENT: [
    ARRANGEMENT_TOOLS.ALIGNMENT,
    ARRANGEMENT_TOOLS.DISTRIBUTE,
    LINE_TOOLS.CONNECT_WITH_LINES,
    ARRANGEMENT_TOOLS.MOBILE_CONTEXT_MENU,
  ],
  TEXT_EDITING_INLINE: [TEXT_STYLES, ...MARK_TOOLS, TEXT_HYPERLINK],
  TEXT_EDITING_INLINE_AND_BLOCK: [
    TEXT_BLOCK_STYLES,
    ...MARK_TOOLS,
    TEXT_BULLET_LIST,
    TEXT_ORDERED_LIST,
    TEXT_CENTERED,
    TEXT_HYPERLINK,
  ],
  TEXT_EDITING_CAPTION: [TEXT_STYLES, ...MARK_TOOLS, TEXT_HYPERLINK, TEXT_CENTERED],
};
