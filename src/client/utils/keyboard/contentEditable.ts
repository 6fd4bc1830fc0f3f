export function selectAll(element: HTMLElement | null | undefined) {
  if (!element) return;
  element.focus();
  window.getSelection()?.selectAllChildren(element);
}

export function placeCaretAtEnd(element: HTMLElement | null | undefined) {
  if (!element) return;
  element.focus();
  window.getSelection()?.collapse(element, element.childNodes.length);
}

export const clearSelection = () => window.getSelection()?.removeAllRanges();

export const getIsSelectionCollapsed = () => window.getSelection()?.isCollapsed ?? true;
