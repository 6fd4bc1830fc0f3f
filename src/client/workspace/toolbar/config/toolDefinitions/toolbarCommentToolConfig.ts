/*
 * Defines the collapse and reaction tools, which both ask for feedback permission and accept
 * several elements, but differ in which selections they allow.
 */
import { lazyView } from '#client/routing/lazyView.tsx';
import type { ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';
import {
  allSelectedElementsOnCanvas,
  feedbackRequired,
  noSelectedElementsInIconViewMode,
} from '../toolbarToolConfigUtils.ts';

export const COMMENT_TOOLS = {
  COLLAPSE: {
    id: 'COLLAPSE',
    name: 'Collapse',
    height: TOOL_HEIGHT.SQUARE,
    appModeAvailability: ALL_APP_MODES,
    multiSelect: true,
    permissionPredicate: feedbackRequired,
    // One selected element off the canvas makes the tool unavailable for the whole selection.
    availabilityPredicate: ({ selectedElements }) => allSelectedElementsOnCanvas(selectedElements),
    component: lazyView(() => import('../../components/selectionTools/commentTools/CollapseTool.tsx'), 'CollapseTool'),
  },
  REACTION: {
    id: 'REACTION',
    name: 'Reaction',
    height: TOOL_HEIGHT.SQUARE,
    appModeAvailability: ALL_APP_MODES,
    multiSelect: true,
    permissionPredicate: feedbackRequired,
    // Where the elements lie doesn't matter here; a single one shown as an icon rules the tool
    // out.
    availabilityPredicate: ({ selectedElements }) => noSelectedElementsInIconViewMode(selectedElements),
    component: lazyView(() => import('../../components/selectionTools/reactionTool/ReactionTool.tsx'), 'ReactionTool'),
  },
} satisfies Record<string, ToolbarToolDefinition>;
