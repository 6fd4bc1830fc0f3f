import { type ContentState, type DraftDecoratorType, EditorState } from 'draft-js';
import type { RawContent } from '#common/documentEditor/rawContent.ts';
import { deepEqual } from '#common/utils/equality.ts';
import { toRawContent } from '../customRichUtils/rawConversion.ts';
import { forceBlur, getCaretIn } from '../customRichUtils/selection.ts';
import { replaceSelectionWithText } from '../customRichUtils/text.ts';
import { getComposedText } from '../domUtils/readEditorDom.ts';
import { DEFAULT_SAVE_TIMEOUT } from '../textConstants.ts';

type SessionOptions = {
  content: ContentState;
  decorator: DraftDecoratorType;
  saveContent: (content: RawContent, transactionId?: number) => void;
  onContentChange: (editorState: EditorState) => void;
};

/** The state of a text from the start of its editing to the end, and the rules by which it is saved. */
export function createEditingSession({ content, decorator, saveContent, onContentChange }: SessionOptions) {
  const listeners = new Set<() => void>();
  let editorState = EditorState.createWithContent(content, decorator);
  /** What was last saved or taken over. A text that came from outside is never written back. */
  let lastSaved = toRawContent(content);
  let timer: ReturnType<typeof setTimeout> | undefined;

  function getUnsavedContent(state = editorState) {
    const raw = toRawContent(state.getCurrentContent());
    return deepEqual(raw, lastSaved) ? undefined : raw;
  }

  function save(transactionId?: number, state = editorState) {
    clearTimeout(timer);
    timer = undefined;
    const unsaved = getUnsavedContent(state);
    if (!unsaved) return;
    lastSaved = unsaved;
    saveContent(unsaved, transactionId);
  }

  function setEditorState(next: EditorState) {
    if (next === editorState) return;
    const isChanged = next.getCurrentContent() !== editorState.getCurrentContent();
    editorState = next;
    // Counted from the first change, so that steady typing is saved too.
    if (isChanged) timer ??= setTimeout(save, DEFAULT_SAVE_TIMEOUT);
    for (const listener of listeners) listener();
    if (isChanged) onContentChange(next);
  }

  return {
    getEditorState: () => editorState,
    setEditorState,
    save: (transactionId?: number) => save(transactionId),
    isSaved: () => !editorState.isInCompositionMode() && !getUnsavedContent(),

    /** For the last moment, which an unfinished composition will not outlast. */
    saveAsShown() {
      const composed = editorState.isInCompositionMode() && getComposedText(editorState);
      save(undefined, composed ? replaceSelectionWithText(editorState, composed) : editorState);
    },

    /** That is no edit: it is neither saved nor undone by the editor. */
    takeOver(taken: ContentState) {
      lastSaved = toRawContent(taken);
      const fresh = EditorState.createWithContent(taken, editorState.getDecorator());
      const selection = editorState.getSelection();
      const caretBlock = taken.getBlockForKey(selection.getFocusKey());
      const placed = caretBlock
        ? EditorState.forceSelection(fresh, getCaretIn(caretBlock, selection.getFocusOffset()))
        : EditorState.moveFocusToEnd(fresh);
      setEditorState(selection.getHasFocus() ? placed : forceBlur(placed));
    },

    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}

export type EditingSession = ReturnType<typeof createEditingSession>;
