import { type ContentState, type DraftDecoratorType, EditorState } from 'draft-js';
import { hasSameText, mergeRichTexts } from '#common/documentEditor/merge/mergeRichTexts.ts';
import type { RawContent } from '#common/documentEditor/rawContent.ts';
import { deepEqual } from '#common/utils/equality.ts';
import { createSelectionMove, placeSelection } from '../customRichUtils/moveSelection.ts';
import { fromRawContent, toRawContent } from '../customRichUtils/rawConversion.ts';
import { replaceSelectionWithText } from '../customRichUtils/text.ts';
import { getComposedText } from '../domUtils/readEditorDom.ts';
import { DEFAULT_SAVE_TIMEOUT } from '../textConstants.ts';
import { createOthersEdits } from './othersEdits.ts';

type SessionOptions = {
  content: ContentState;
  decorator: DraftDecoratorType;
  saveContent: (content: RawContent, transactionId?: number) => void;
  onContentChange: (editorState: EditorState) => void;
};

/** The state of a text from the start of its editing to the end, and the rules by which it is saved. */
export function createEditingSession({ content, decorator, saveContent, onContentChange }: SessionOptions) {
  const listeners = new Set<() => void>();
  const othersEdits = createOthersEdits();
  let editorState = EditorState.createWithContent(content, decorator);
  /** What was last saved or taken over. A text that came from outside is never written back. */
  let lastSavedContent = toRawContent(content);
  /** A text that came from elsewhere during a composition, which it would end. */
  let heldBack: RawContent | undefined;
  /** A text with steps to redo, from which the application's undo has gone further back. */
  let leftBehind: EditorState | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function getUnsavedContent(state = editorState) {
    const raw = toRawContent(state.getCurrentContent());
    return deepEqual(raw, lastSavedContent) ? undefined : raw;
  }

  function save(transactionId?: number, state = editorState) {
    clearTimeout(timer);
    timer = undefined;
    const unsaved = getUnsavedContent(state);
    if (!unsaved) return;
    if (heldBack) heldBack = mergeRichTexts(lastSavedContent, unsaved, heldBack) as RawContent;
    lastSavedContent = unsaved;
    leftBehind = undefined;
    saveContent(heldBack ?? unsaved, transactionId);
  }

  function setEditorState(proposed: EditorState) {
    if (proposed === editorState) return;
    const next = othersEdits.catchUp(proposed);
    const isChanged = next.getCurrentContent() !== editorState.getCurrentContent();
    editorState = next;
    // The time to the next save counts from the first change, so that steady typing is saved too.
    if (isChanged) timer ??= setTimeout(save, DEFAULT_SAVE_TIMEOUT);
    for (const listener of listeners) listener();
    if (isChanged) onContentChange(next);
    if (heldBack && !next.isInCompositionMode()) takeIn(heldBack);
  }

  function takeIn(stored: RawContent) {
    heldBack = editorState.isInCompositionMode() ? stored : undefined;
    if (heldBack) return;
    const base = lastSavedContent;
    lastSavedContent = toRawContent(fromRawContent(stored));
    setEditorState(othersEdits.takeIn(editorState, base, lastSavedContent));
  }

  /** With an unfinished composition, which would otherwise be lost. */
  function getShownState() {
    const composed = editorState.isInCompositionMode() && getComposedText(editorState);
    return composed ? replaceSelectionWithText(editorState, composed) : editorState;
  }

  return {
    getEditorState: () => editorState,
    setEditorState,
    save: (transactionId?: number) => save(transactionId),
    /** Brings what others have written into the text, which keeps its history and what is still to be saved. */
    takeIn,

    /** Saves at the last moment. */
    saveAsShown: () => save(undefined, getShownState()),

    /** The text as long as it is not saved, and what it was made from. */
    readUnsaved() {
      const text = getUnsavedContent(getShownState());
      return text && { text, before: lastSavedContent };
    },

    /** Takes a text in place of all that is there. That is no edit: it is neither saved nor undone by the editor. */
    takeOver(taken: RawContent) {
      heldBack = undefined;
      if (!editorState.getRedoStack().isEmpty()) leftBehind = editorState;
      const known =
        leftBehind && hasSameText(toRawContent(leftBehind.getCurrentContent()), taken) ? leftBehind : undefined;
      const content = known?.getCurrentContent() ?? fromRawContent(taken);
      lastSavedContent = toRawContent(content);

      const move = createSelectionMove(editorState.getCurrentContent(), content);
      const selection = move(editorState.getSelection());
      const fresh = EditorState.createWithContent(content, editorState.getDecorator());
      const redoable = known ? EditorState.set(fresh, { redoStack: known.getRedoStack() }) : fresh;
      setEditorState(placeSelection(redoable, selection));
    },

    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}

export type EditingSession = ReturnType<typeof createEditingSession>;
