import { ElementType } from '#common/elements/elementTypes.ts';
import { registerLine } from '#common/lines/index.ts';
import { DEFAULT_LINE_HEIGHT, DEFAULT_LINE_WIDTH } from '#common/lines/lineConstants.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { LoadableLineContainer, LoadableLinePresentationalWrapper } from './loadableLineViews.ts';

export const registerLineViews = () =>
  registerLine({
    containerComponent: LoadableLineContainer,
    presentationalComponent: LoadableLinePresentationalWrapper,
    estimateHeight: () => DEFAULT_LINE_HEIGHT,
    mainEditorKey: ElementType.LINE_TYPE,
    creationTool: 'ELEMENT_LINE',
    earlyTyping: null,
    defaultWidth: DEFAULT_LINE_WIDTH,
    tools: {
      selected: [
        TOOLBAR_TOOLS.COLOR,
        TOOLBAR_TOOLS.START_ARROW,
        TOOLBAR_TOOLS.END_ARROW,
        TOOLBAR_TOOLS.LINE_LABEL,
        TOOLBAR_TOOLS.LINE_STYLE,
        TOOLBAR_TOOLS.LINE_WEIGHT,
        ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT,
      ],
    },
  });
