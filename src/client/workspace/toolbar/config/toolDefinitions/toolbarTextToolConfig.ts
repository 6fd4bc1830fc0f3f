import { lazyTextTool } from '../../components/selectionTools/editorTools/lazyTextTools.tsx';
import type { ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, COLLAPSE_ORDER, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';
import { commentsFeedbackOtherwiseAll } from '../toolbarToolConfigUtils.ts';

const TEXT_TOOL = {
  height: TOOL_HEIGHT.SQUARE,
  appModeAvailability: ALL_APP_MODES,
  permissionPredicate: commentsFeedbackOtherwiseAll,
} as const;

export const TEXT_TOOLS = {
  TEXT_STYLES: {
    ...TEXT_TOOL,
    id: 'TEXT_STYLES',
    name: 'Text style',
    component: lazyTextTool('TextStyleTool'),
  },
  TEXT_BLOCK_STYLES: {
    ...TEXT_TOOL,
    id: 'TEXT_BLOCK_STYLES',
    name: 'Text style',
    collapseOrder: COLLAPSE_ORDER.LATE,
    toolSettings: { showBlockStyleTools: true },
    component: lazyTextTool('TextStyleTool'),
  },
  TEXT_BOLD: {
    ...TEXT_TOOL,
    id: 'TEXT_BOLD',
    name: 'Bold',
    shortcut: ['cmd', 'B'],
    collapseOrder: COLLAPSE_ORDER.LATE,
    component: lazyTextTool('BoldTool'),
  },
  TEXT_ITALIC: {
    ...TEXT_TOOL,
    id: 'TEXT_ITALIC',
    name: 'Italic',
    shortcut: ['cmd', 'I'],
    component: lazyTextTool('ItalicTool'),
  },
  TEXT_STRIKETHROUGH: {
    ...TEXT_TOOL,
    id: 'TEXT_STRIKETHROUGH',
    name: 'Strike',
    tooltipText: 'Strikethrough',
    shortcut: ['cmd', 'shift', 'X'],
    collapseOrder: COLLAPSE_ORDER.EARLY,
    component: lazyTextTool('StrikeTool'),
  },
  TEXT_BULLET_LIST: {
    ...TEXT_TOOL,
    id: 'TEXT_BULLET_LIST',
    name: 'Bullets',
    tooltipText: 'Bulleted list',
    shortcut: ['cmd', 'shift', '8'],
    component: lazyTextTool('BulletedListTool'),
  },
  TEXT_ORDERED_LIST: {
    ...TEXT_TOOL,
    id: 'TEXT_ORDERED_LIST',
    name: 'Numbers',
    tooltipText: 'Numbered list',
    shortcut: ['cmd', 'shift', '7'],
    component: lazyTextTool('OrderedListTool'),
  },
  TEXT_CENTERED: {
    ...TEXT_TOOL,
    id: 'TEXT_CENTERED',
    name: 'Center',
    tooltipText: 'Center text',
    collapseOrder: COLLAPSE_ORDER.EARLY,
    component: lazyTextTool('CenterTextTool'),
  },
  TEXT_HYPERLINK: {
    ...TEXT_TOOL,
    id: 'TEXT_HYPERLINK',
    name: 'Link',
    tooltipText: 'Link the selected text',
    shortcut: ['cmd', 'K'],
    // The link tool never collapses: its key opens a popup that points at it.
    collapseOrder: COLLAPSE_ORDER.NEVER,
    component: lazyTextTool('HyperlinkTool'),
  },
} satisfies Record<string, ToolbarToolDefinition>;
