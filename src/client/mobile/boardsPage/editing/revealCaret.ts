import { getSelectionRect } from '#client/utils/dom/getSelectionRect.ts';
import { getParentScrollableSection } from '#client/utils/dom/scrollableParents.ts';
import { getAvailableHeight } from './scrollToElementUtils.ts';

/** The room that is kept below the line being typed, in pixels. */
const CARET_MARGIN = 16;

/** Scrolls the caret out from under whatever covers the window's bottom. The browser knows nothing of the toolbar. */
export function revealCaret(coveredHeight: number) {
  // Until the editor has arrived, the caret stands in a field as high as the whole text.
  if (document.activeElement?.matches('.TypingCatcher')) return;
  const selection = window.getSelection();
  const caret = selection?.isCollapsed ? getSelectionRect() : null;
  const scrollable = getParentScrollableSection(selection?.focusNode?.parentElement);
  // A scroll that is under way already brings the caret's element into view.
  if (!caret || !scrollable || scrollable.matches('.is-scrolling')) return;

  const area = scrollable.getBoundingClientRect();
  const hiddenHeight = caret.bottom + CARET_MARGIN - area.top - getAvailableHeight(area, coveredHeight);
  if (hiddenHeight > 0) scrollable.scrollTop += hiddenHeight;
}
