import { type ContentState, EditorState } from 'draft-js';
import { mergeRichTexts } from '#common/documentEditor/merge/mergeRichTexts.ts';
import type { RawContent } from '#common/documentEditor/rawContent.ts';
import { mergeContent } from '../customRichUtils/blocks.ts';
import { createSelectionMove, placeSelection } from '../customRichUtils/moveSelection.ts';
import { fromRawContent, toRawContent } from '../customRichUtils/rawConversion.ts';

type Edit = { base: RawContent; stored: RawContent };

/** How many edits were there when a step of the history was left. */
type KnownCounts = WeakMap<ContentState, number>;

/** Lays the edits over the text as it is now. The steps of its history stay as they are. */
function withEdits(editorState: EditorState, edits: readonly Edit[], knownCounts: KnownCounts): EditorState {
  const content = editorState.getCurrentContent();
  const own = toRawContent(content);
  const merged = edits.reduce((text, { base, stored }) => mergeRichTexts(base, text, stored) as RawContent, own);
  if (merged === own) return editorState;

  const fresh = fromRawContent(merged);
  const move = createSelectionMove(content, fresh);
  const currentContent = mergeContent(fresh, {
    // The selection before is a place in the previous step, to which an undo returns.
    selectionBefore: content.getSelectionBefore(),
    selectionAfter: move(content.getSelectionAfter()),
  });
  const replaced = EditorState.push(editorState, currentContent, 'insert-fragment');
  const placed = placeSelection(replaced, move(editorState.getSelection()));

  let redoStack = editorState.getRedoStack();
  const next = redoStack.peek();
  if (next) {
    const moved = mergeContent(next, { selectionBefore: move(next.getSelectionBefore()) });
    const knownCount = knownCounts.get(next);
    if (knownCount !== undefined) knownCounts.set(moved, knownCount);
    redoStack = redoStack.pop().push(moved);
  }
  return EditorState.set(placed, {
    // The stacks are set again, because the framework has noted this change as a step of its own.
    currentContent,
    undoStack: editorState.getUndoStack(),
    redoStack,
    inlineStyleOverride: editorState.getInlineStyleOverride(),
  });
}

/**
 * Brings what others write into a text that is being edited, and into each step of its history when that is shown
 * again. So an undo takes back only the user's own words.
 */
export function createOthersEdits() {
  const edits: Edit[] = [];
  const knownCounts: KnownCounts = new WeakMap();

  return {
    /** Takes in the text `stored`, which others have made of `base`. */
    takeIn(editorState: EditorState, base: RawContent, stored: RawContent): EditorState {
      const steps = [...editorState.getUndoStack().toArray(), ...editorState.getRedoStack().toArray()];
      for (const step of steps) if (!knownCounts.has(step)) knownCounts.set(step, edits.length);
      edits.push({ base, stored });
      return withEdits(editorState, edits.slice(-1), knownCounts);
    },

    /** Brings a state up to date that may be the work of an undo or a redo. */
    catchUp(editorState: EditorState): EditorState {
      const content = editorState.getCurrentContent();
      const known = knownCounts.get(content);
      if (known === undefined) return editorState;
      knownCounts.delete(content);
      return withEdits(editorState, edits.slice(known), knownCounts);
    },
  };
}
