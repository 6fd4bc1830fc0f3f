import {
  COLOR_SWATCH_DEFAULT_WIDTH_GRID,
  COLOR_SWATCH_EDITOR_KEY,
} from '#common/colorSwatches/colorSwatchesConstants.ts';
import { registerColorSwatch } from '#common/colorSwatches/index.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { estimateSwatchHeight } from './colorSwatchSize.ts';
import { LoadableColorSwatch } from './LoadableColorSwatch.ts';

export const registerColorSwatchViews = () =>
  registerColorSwatch({
    containerComponent: lazyView(() => import('./ColorSwatchContainer.tsx'), 'ColorSwatchContainer'),
    presentationalComponent: LoadableColorSwatch,
    mainEditorKey: COLOR_SWATCH_EDITOR_KEY,
    creationTool: 'ELEMENT_COLOR_SWATCH',
    earlyTyping: null,
    defaultWidth: COLOR_SWATCH_DEFAULT_WIDTH_GRID,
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
