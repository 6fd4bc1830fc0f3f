import { registerLine } from '#common/lines/index.ts';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { LoadableLineContainer, LoadableLinePresentationalWrapper } from './loadableLineViews.ts';

export const registerLineViews = () =>
  registerLine({
    containerComponent: LoadableLineContainer,
    presentationalComponent: LoadableLinePresentationalWrapper,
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
