/*
 * Defines the tools for arranging several elements, together with three tools for mobile mode. The
 * arrangement tools share their settings and one lazily loaded module; the mobile ones name no
 * component here. Predicates decide from the selection whether a tool is available.
 */
import { lazyView } from '#client/routing/lazyView.tsx';
import { isOpenable } from '#client/workspace/shortcuts/navigationKeyboardShortcutActions.ts';
import { isSketch } from '#common/elements/utils/elementTypeUtils.ts';
import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import type { ToolbarSelection, ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';
import { allSelectedElementsOnCanvas, commentsFeedbackOtherwiseAll } from '../toolbarToolConfigUtils.ts';

/**
 * Shared by both tools, so the module is fetched once, when the first of them is needed.
 */
const loadTools = () => import('../../components/selectionTools/arrangementTools/arrangementTools.tsx');

const ARRANGEMENT_TOOL = {
  height: TOOL_HEIGHT.SQUARE,
  appModeAvailability: ALL_APP_MODES,
  multiSelect: true,
  // A single element has nothing to be aligned with, so at least two are needed, and all of them
  // have to lie on the canvas.
  availabilityPredicate: ({ selectedElements }: ToolbarSelection) =>
    selectedElements.size > 1 && allSelectedElementsOnCanvas(selectedElements),
};

export const ARRANGEMENT_TOOLS = {
  ALIGNMENT: {
    ...ARRANGEMENT_TOOL,
    id: 'ALIGNMENT',
    name: 'Align',
    component: lazyView(loadTools, 'AlignmentTool'),
  },
  DISTRIBUTE: {
    ...ARRANGEMENT_TOOL,
    id: 'DISTRIBUTE',
    name: 'Distribute',
    component: lazyView(loadTools, 'DistributeTool'),
  },
  MOBILE_OPEN: {
    id: 'MOBILE_OPEN',
    name: 'Open',
    appModeAvailability: [QuorvineApplicationMode.mobile],
    // One sketch or one element that can't be opened is enough to make the tool unavailable.
    availabilityPredicate: ({ selectedElements }) =>
      selectedElements.every((element) => isOpenable(element) && !isSketch(element)),
    permissionPredicate: () => 0,
  },
  MOBILE_SELECT_MORE: {
    id: 'MOBILE_SELECT_MORE',
    name: 'Select more',
    appModeAvailability: [QuorvineApplicationMode.mobile],
    multiSelect: true,
    permissionPredicate: commentsFeedbackOtherwiseAll,
  },
  MOBILE_CONTEXT_MENU: {
    id: 'MOBILE_CONTEXT_MENU',
    name: 'More',
    appModeAvailability: [QuorvineApplicationMode.mobile],
    multiSelect: true,
    permissionPredicate: commentsFeedbackOtherwiseAll,
  },
} satisfies Record<string, ToolbarToolDefinition>;
