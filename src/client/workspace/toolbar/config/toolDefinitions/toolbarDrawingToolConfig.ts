import { lazyView } from '#client/routing/lazyView.tsx';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAnnotation, isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import type { ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';

const hasSomethingToDrawOn = (element: ImQVElement) =>
  isAnnotation(element) ? isElementOnCanvas(element) : !isImage(element) || Boolean(getImage(element));

export const DRAWING_TOOLS = {
  EDIT_DRAWING: {
    id: 'EDIT_DRAWING',
    name: 'Draw',
    height: TOOL_HEIGHT.SQUARE,
    appModeAvailability: ALL_APP_MODES,
    permissionPredicate: (elements) => (elements.every(isAnnotation) ? ACCESS_BITS.FEEDBACK : ACCESS_BITS.WRITE),
    availabilityPredicate: ({ selectedElements }) => selectedElements.every(hasSomethingToDrawOn),
    component: lazyView(
      () => import('../../components/selectionTools/editDrawingTool/EditDrawingTool.tsx'),
      'EditDrawingTool',
    ),
  },
} satisfies Record<string, ToolbarToolDefinition>;
