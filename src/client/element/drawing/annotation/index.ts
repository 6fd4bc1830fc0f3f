import { registerAnnotation } from '#common/drawings/annotations/index.ts';
import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { lazyView } from '../../../routing/lazyView.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../../workspace/toolbar/config/toolbarToolConfig.ts';
import type { ElementViewProps } from '../../elementViewTypes.ts';
import { estimateDrawingHeight } from '../drawingSize.ts';

export const registerAnnotationViews = () =>
  registerAnnotation({
    containerComponent: lazyView(async () => (await import('./AnnotationContainer.tsx')).AnnotationContainer),
    presentationalComponent: lazyView<ElementViewProps>(async () => (await import('./Annotation.tsx')).Annotation),
    estimateHeight: estimateDrawingHeight,
    tools: {
      selected: [
        { ...TOOLBAR_TOOLS.EDIT_DRAWING, appModeAvailability: [QuorvineApplicationMode.desktop] },
        ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT,
      ],
    },
  });
