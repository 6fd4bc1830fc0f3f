import {
  DOCUMENT_MODAL_EDITOR_KEY,
  DOCUMENT_MODAL_TITLE_EDITOR_KEY,
  DOCUMENT_TITLE_EDITOR_KEY,
} from '#common/documents/documentConstants.ts';
import { registerDocument } from '#common/documents/index.ts';
import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { TOOL_SETS, TOOLBAR_TOOLS } from '../../workspace/toolbar/config/toolbarToolConfig.ts';
import type { ToolbarToolDefinition } from '../../workspace/toolbar/toolbarTypes.ts';
import { LoadableDocumentModal } from './modal/LoadableDocumentModal.ts';

/** The height in grid units, as the style sheet sets it. An icon's size is known to the canvas. */
const DETAIL_VIEW_HEIGHT = 26.5;

const forMobileOnly = (tool: ToolbarToolDefinition) => ({
  ...tool,
  appModeAvailability: [QuorvineApplicationMode.mobile],
});

export function registerDocumentViews() {
  const { COLOR, DISPLAY_MODE, CAPTION, REACTION } = TOOLBAR_TOOLS;

  registerDocument({
    containerComponent: lazyView(() => import('./DocumentContainer.tsx'), 'DocumentContainer'),
    presentationalComponent: lazyView(() => import('./Document.tsx'), 'Document'),
    mainEditorKey: DOCUMENT_TITLE_EDITOR_KEY,
    creationTool: 'ELEMENT_DOCUMENT',
    modalComponent: LoadableDocumentModal,
    modalSheetComponent: lazyView(() => import('./modal/MobileDocumentSheet.tsx'), 'MobileDocumentSheet'),
    estimateHeight: () => DETAIL_VIEW_HEIGHT,
    earlyTyping: {
      [DOCUMENT_TITLE_EDITOR_KEY]: { loadSave: async () => (await import('./documentActions.ts')).enterDocumentTitle },
      [DOCUMENT_MODAL_EDITOR_KEY]: { loadSave: async () => (await import('./documentActions.ts')).enterDocumentText },
    },
    tools: {
      selected: [COLOR, DISPLAY_MODE, CAPTION, REACTION, ...TOOL_SETS.MULTI_SELECT_ARRANGEMENT],
      editing: [],
      // The toolbar has the text tools only on phones: on the desktop the modal has them beside its text.
      [`editing_${DOCUMENT_MODAL_EDITOR_KEY}`]: TOOL_SETS.TEXT_EDITING_INLINE_AND_BLOCK.map(forMobileOnly),
      [`editing_${DOCUMENT_MODAL_TITLE_EDITOR_KEY}`]: [forMobileOnly(TOOLBAR_TOOLS.META_HIDE_TOOLBAR)],
      editing_CAPTION: TOOL_SETS.TEXT_EDITING_CAPTION,
    },
  });
}
