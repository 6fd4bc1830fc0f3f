import type { EditorView } from '@tiptap/pm/view';

/** What the framework's types leave out. */
type ViewInternals = { input: { lastFocus: number }; domObserver: { flush: () => void } };

const getInternals = (view: EditorView) => view as unknown as ViewInternals;

/**
 * Soon after the focus the framework takes a caret at the very start for the browser's doing, and puts it back. Once a
 * key has been pressed it may be the user's: Home had no effect, and what was typed next went to the old place.
 */
export function takeCaretAsChosen(view: EditorView) {
  const { input, domObserver } = getInternals(view);
  // The first key may be quicker than the framework: after a look into the search it would write at the start.
  if (input.lastFocus) domObserver.flush();
  input.lastFocus = 0;
}

/** The browser tells late of a caret that a key has moved. A change of the text before that would take it back. */
export function readCaret(view: EditorView) {
  const { input, domObserver } = getInternals(view);
  input.lastFocus = 0;
  domObserver.flush();
}
