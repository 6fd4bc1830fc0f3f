import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { isAnnotation } from '#common/elements/utils/elementTypeUtils.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { lazyView } from '../../../../routing/lazyView.tsx';
import type { ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';

export const DRAWING_TOOLS = {
  EDIT_DRAWING: {
    id: 'EDIT_DRAWING',
    name: 'Draw',
    height: TOOL_HEIGHT.SQUARE,
    appModeAvailability: ALL_APP_MODES,
    permissionPredicate: (elements) => (elements.every(isAnnotation) ? ACCESS_BITS.FEEDBACK : ACCESS_BITS.WRITE),
    availabilityPredicate: ({ selectedElements }) =>
      selectedElements.every((element) => !isAnnotation(element) || isElementOnCanvas(element)),
    component: lazyView(
      async () => (await import('../../components/selectionTools/editDrawingTool/EditDrawingTool.tsx')).EditDrawingTool,
    ),
  },
} satisfies Record<string, ToolbarToolDefinition>;
