import { lazyView } from '#client/routing/lazyView.tsx';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import type { ToolbarToolDefinition } from '../../toolbarTypes.ts';
import { ALL_APP_MODES, TOOL_HEIGHT } from '../toolbarToolConfigConstants.ts';

const loadLineTools = () => import('../../components/selectionTools/lineTools/lineTools.tsx');

const TOOL = { height: TOOL_HEIGHT.SQUARE, appModeAvailability: ALL_APP_MODES, multiSelect: true } as const;

const lineTool = (id: string, name: string, view: keyof Awaited<ReturnType<typeof loadLineTools>>) => ({
  ...TOOL,
  id,
  name,
  component: lazyView(loadLineTools, view),
});

export const LINE_TOOLS = {
  START_ARROW: { ...lineTool('START_ARROW', 'Start', 'StartArrowTool'), tooltipText: 'Arrow at the start' },
  END_ARROW: { ...lineTool('END_ARROW', 'End', 'EndArrowTool'), tooltipText: 'Arrow at the end' },
  LINE_LABEL: { ...lineTool('LINE_LABEL', 'Label', 'LineLabelTool'), multiSelect: false },
  LINE_STYLE: lineTool('LINE_STYLE', 'Dashed', 'LineStyleTool'),
  LINE_WEIGHT: lineTool('LINE_WEIGHT', 'Weight', 'LineWeightTool'),
  CONNECT_WITH_LINES: {
    ...TOOL,
    id: 'CONNECT_WITH_LINES',
    name: 'Connect',
    tooltipText: 'Connect with lines',
    availabilityPredicate: ({ selectedElements }) =>
      selectedElements.count((element) => isElementOnCanvas(element) && !isLine(element)) > 1,
    component: lazyView(() => import('../../components/selectionTools/lineTools/ConnectTool.tsx'), 'ConnectTool'),
  },
} satisfies Record<string, ToolbarToolDefinition>;
