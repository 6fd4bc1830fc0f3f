/*
 * Defines the tools for colour, display, icon and background, each loading its component from its
 * own module when first needed. Both colour tools carry the same name and never collapse, so they
 * are told apart by id. Only the general colour tool sets a permission rule of its own here. The
 * satisfies check at the end holds each entry to the tool type while keeping the exact keys.
 */
import { lazyView } from '#client/routing/lazyView.tsx';
import type { ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, COLLAPSE_ORDER, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';
import { commentsFeedbackOtherwiseAll } from '../toolbarToolConfigUtils.ts';

/**
 * Spread first in each tool, so a tool can override a setting by naming it afterwards. A change
 * here reaches all the tools below.
 */
const LOOK_TOOL = { height: TOOL_HEIGHT.SQUARE, appModeAvailability: ALL_APP_MODES, multiSelect: true } as const;

/** The tools that change how the selected elements look. */
export const COLOR_TOOLS = {
  COLOR: {
    ...LOOK_TOOL,
    id: 'COLOR',
    name: 'Color',
    collapseOrder: COLLAPSE_ORDER.NEVER,
    permissionPredicate: commentsFeedbackOtherwiseAll,
    component: lazyView(
      () => import('../../components/selectionTools/colorTools/DesktopColorTool.tsx'),
      'DesktopColorTool',
    ),
  },
  CUSTOM_COLOR: {
    ...LOOK_TOOL,
    id: 'CUSTOM_COLOR',
    name: 'Color',
    collapseOrder: COLLAPSE_ORDER.NEVER,
    component: lazyView(
      () => import('../../components/selectionTools/colorTools/CustomColorTool.tsx'),
      'CustomColorTool',
    ),
  },
  COLOR_DISPLAY: {
    ...LOOK_TOOL,
    id: 'COLOR_DISPLAY',
    name: 'Display',
    component: lazyView(
      () => import('../../components/selectionTools/colorDisplayTool/ColorDisplayTool.tsx'),
      'ColorDisplayTool',
    ),
  },
  DISPLAY_MODE: {
    ...LOOK_TOOL,
    id: 'DISPLAY_MODE',
    component: lazyView(
      () => import('../../components/selectionTools/displayModeTool/DisplayModeTool.tsx'),
      'DisplayModeTool',
    ),
  },
  ICON: {
    ...LOOK_TOOL,
    id: 'ICON',
    name: 'Icon',
    component: lazyView(() => import('../../components/selectionTools/iconTools/IconTool.tsx'), 'IconTool'),
  },
  SHOW_BACKGROUND: {
    ...LOOK_TOOL,
    id: 'SHOW_BACKGROUND',
    name: 'No fill',
    tooltipText: 'Let the board show through',
    component: lazyView(
      () => import('../../components/selectionTools/showBackgroundTool/ShowBackgroundTool.tsx'),
      'ShowBackgroundTool',
    ),
  },
} satisfies Record<string, ToolbarToolDefinition>;
