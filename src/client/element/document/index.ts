import { registerDocument } from '#common/documents/index.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import { LazyDocumentModal } from './modal/LazyDocumentModal.ts';

/** In grid units, as the style sheet sets it. An icon's size is known to the canvas. */
const DETAIL_VIEW_HEIGHT = 26.5;

export function registerDocumentViews() {
  const { COLOR, DISPLAY_MODE, CAPTION, REACTION } = TOOLBAR_TOOLS;

  registerDocument({
    containerComponent: lazyView(async () => (await import('./DocumentContainer.tsx')).DocumentContainer),
    presentationalComponent: lazyView(async () => (await import('./Document.tsx')).Document),
    modalComponent: LazyDocumentModal,
    estimateHeight: () => DETAIL_VIEW_HEIGHT,
    tools: {
      selected: [COLOR, DISPLAY_MODE, CAPTION, REACTION, ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT],
      // The modal has the text tools beside its text.
      editing: [],
      editing_CAPTION: TOOL_SETS.TEXT_EDITING_CAPTION,
    },
  });
}
