import { estimateCaptionHeight } from '#client/components/caption/estimateCaptionHeight.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '#client/workspace/toolbar/config/toolbarToolConfig.ts';
import { registerSketch } from '#common/drawings/sketches/index.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { estimateDrawingHeight } from '../drawingSize.ts';

export const registerSketchViews = () =>
  registerSketch({
    containerComponent: lazyView(() => import('./SketchContainer.tsx'), 'SketchContainer'),
    presentationalComponent: lazyView(() => import('./Sketch.tsx'), 'Sketch'),
    mainEditorKey: ElementType.SKETCH_TYPE,
    creationTool: 'ELEMENT_SKETCH',
    earlyTyping: null,
    modalComponent: lazyView(() => import('./SketchModal.tsx'), 'SketchModal'),
    estimateHeight: (sketch, width) => estimateDrawingHeight(sketch, width) + estimateCaptionHeight(sketch),
    tools: {
      selected: [
        { ...TOOLBAR_TOOLS.COLOR, name: 'Background' },
        TOOLBAR_TOOLS.EDIT_DRAWING,
        TOOLBAR_TOOLS.CAPTION,
        TOOLBAR_TOOLS.REACTION,
        ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT,
      ],
      editing_CAPTION: TOOL_SETS.TEXT_EDITING_CAPTION,
    },
  });
