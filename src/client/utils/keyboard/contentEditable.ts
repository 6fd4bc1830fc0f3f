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

const CARET_MOVES: Record<string, [direction: string, unit: string] | undefined> = {
  ArrowLeft: ['left', 'character'],
  ArrowRight: ['right', 'character'],
  ArrowUp: ['backward', 'line'],
  ArrowDown: ['forward', 'line'],
  Home: ['backward', 'lineboundary'],
  End: ['forward', 'lineboundary'],
};

const DELETIONS: Record<string, string | undefined> = { Backspace: 'delete', Delete: 'forwardDelete' };

/** Does in the text that has the focus what the browser does for a pressed key. Scripts cannot press one. */
export function pressNatively(key: string) {
  const [move, deletion] = [CARET_MOVES[key], DELETIONS[key]];
  if (move) window.getSelection()?.modify('move', ...move);
  if (deletion) document.execCommand(deletion);
}
