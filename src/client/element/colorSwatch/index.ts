import { registerColorSwatch } from '#common/colorSwatches/index.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { estimateSwatchHeight } from './colorSwatchSize.ts';

export const registerColorSwatchViews = () =>
  registerColorSwatch({
    containerComponent: lazyView(() => import('./ColorSwatchContainer.tsx'), 'ColorSwatchContainer'),
    presentationalComponent: lazyView(() => import('./ColorSwatch.tsx'), 'ColorSwatch'),
    estimateHeight: estimateSwatchHeight,
    tools: {
      selected: [
        TOOLBAR_TOOLS.CUSTOM_COLOR,
        TOOLBAR_TOOLS.COLOR_DISPLAY,
        TOOLBAR_TOOLS.CAPTION,
        TOOLBAR_TOOLS.REACTION,
        ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT,
      ],
      editing_CAPTION: TOOL_SETS.TEXT_EDITING_CAPTION,
    },
  });
