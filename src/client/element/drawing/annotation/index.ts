import { TOOL_SETS, TOOLBAR_TOOLS } from '#client/workspace/toolbar/config/toolbarToolConfig.ts';
import { registerAnnotation } from '#common/drawings/annotations/index.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { estimateDrawingHeight } from '../drawingSize.ts';
import { LoadableAnnotation, LoadableAnnotationContainer } from './loadableAnnotationViews.ts';

export const registerAnnotationViews = () =>
  registerAnnotation({
    containerComponent: LoadableAnnotationContainer,
    presentationalComponent: LoadableAnnotation,
    mainEditorKey: ElementType.ANNOTATION_TYPE,
    creationTool: 'TOOL_ANNOTATE',
    earlyTyping: null,
    estimateHeight: estimateDrawingHeight,
    tools: {
      selected: [
        { ...TOOLBAR_TOOLS.EDIT_DRAWING, appModeAvailability: [QuorvineApplicationMode.desktop] },
        ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT,
      ],
    },
  });
