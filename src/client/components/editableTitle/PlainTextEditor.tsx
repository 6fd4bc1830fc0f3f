import { type ClipboardEvent, type KeyboardEvent, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { cutText } from '#common/utils/stringUtil.ts';
import type { UnsavedEdit } from '../../element/drafts/keepDraft.ts';
import { useDraft } from '../../element/drafts/useDraft.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import {
  getIsSelectionCollapsed,
  insertNatively,
  placeCaretAtEnd,
  pressAgain,
  selectAll,
} from '../../utils/keyboard/contentEditable.ts';
import { isForInputMethod, isUndo } from '../../utils/keyboard/keyBindings.ts';
import { type PressedKey, typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import { selectIsUndoingOrRedoing } from '../../utils/undoRedo/undoRedoSelector.ts';
import { activePlainText } from './activePlainText.ts';

export type PlainTextEditorProps = {
  initialText: string;
  label: string;
  maxLength?: number;
  selectAllOnEdit?: boolean;
  /** Shift+Enter starts a new line. */
  allowLineBreaks?: boolean;
  enterKeyHint?: 'done' | 'enter' | 'next';
  /** Gets a changed text once, however the edit ends. */
  onUpdate: (text: string) => void;
  /** What `onUpdate` would save. It is kept on this device, for the case that the page dies. */
  getEdit?: (text: string) => UnsavedEdit | undefined;
  /** `keepSelection` is true when a key ended the edit, false when the focus moved away. */
  onStopEditing: (options: { keepSelection: boolean }) => void;
  /** The key for undo, while there is no typing to take back. */
  onUndo?: () => void;
};

/**
 * Lives for one edit. The text belongs to the browser, so a change from elsewhere cannot move the caret. Only an undo shows
 * here, too.
 */
export function PlainTextEditor(props: PlainTextEditorProps) {
  const { initialText, label, maxLength = Number.POSITIVE_INFINITY, enterKeyHint, onUpdate, onStopEditing } = props;
  const editorRef = useRef<HTMLDivElement>(null);
  const unsavedText = useRef<string>(undefined);
  /** What the editor was opened with, or last saved. */
  const savedText = useRef(props.initialText);
  const draft = useDraft(() => (unsavedText.current === undefined ? undefined : props.getEdit?.(unsavedText.current)));

  function change(text: string) {
    unsavedText.current = text;
    draft.write();
  }

  function save() {
    const text = unsavedText.current;
    unsavedText.current = undefined;
    if (text === undefined) return;
    savedText.current = text;
    onUpdate(text);
    draft.clearIfSaved();
  }

  function finish(keepSelection: boolean) {
    save();
    onStopEditing({ keepSelection });
  }

  const getRoomLeft = (editor: HTMLElement) =>
    maxLength - editor.textContent.length + String(window.getSelection()).length;

  function insertText(editor: HTMLElement, text: string) {
    // Text is inserted natively: the browser's own undo knows about no other way.
    insertNatively(cutText(text, Math.max(0, getRoomLeft(editor))));
    change(editor.textContent);
  }

  const begin = useEffectEvent((editor: HTMLElement) => {
    editor.textContent = props.initialText;
    (props.selectAllOnEdit ? selectAll : placeCaretAtEnd)(editor);
    const press = (pressed: PressedKey) => pressAgain(pressed, (text) => insertText(editor, text));
    void typingBufferSingleton.replay(press, () => document.activeElement === editor);
  });
  const saveLatest = useEffectEvent(save);

  function showStoredText(editor: HTMLElement) {
    unsavedText.current = undefined;
    savedText.current = initialText;
    editor.textContent = initialText;
    placeCaretAtEnd(editor);
    draft.clearIfSaved();
  }

  /** What is typed becomes a step that the undo takes back. An emptied name cannot be saved, and only comes back. */
  const meetUndo = useEffectEvent((editor: HTMLElement) => {
    const isEmptied = !!initialText && unsavedText.current?.trim() === '';
    if (isEmptied) showStoredText(editor);
    else save();
    return isEmptied;
  });
  const followUndo = useEffectEvent((editor: HTMLElement) => {
    if (unsavedText.current === undefined && initialText !== savedText.current) showStoredText(editor);
  });

  useLayoutEffect(() => {
    const editor = editorRef.current;
    if (!editor) return;
    begin(editor);
    const handleLeave = () => saveLatest();
    const handleUndo = () => meetUndo(editor);
    activePlainText.meetUndo = handleUndo;
    window.addEventListener('beforeunload', handleLeave);
    return () => {
      window.removeEventListener('beforeunload', handleLeave);
      if (activePlainText.meetUndo === handleUndo) activePlainText.meetUndo = undefined;
      handleLeave();
    };
  }, []);

  const isUndoingOrRedoing = useAppSelector(selectIsUndoingOrRedoing);
  useLayoutEffect(() => {
    if (isUndoingOrRedoing && editorRef.current) followUndo(editorRef.current);
  }, [initialText, isUndoingOrRedoing]);

  function handleKeyDown(event: KeyboardEvent) {
    if (isUndo(event.nativeEvent) && props.onUndo && event.currentTarget.textContent === savedText.current) {
      event.preventDefault();
      event.stopPropagation();
      finish(true);
      props.onUndo();
      return;
    }
    if (isForInputMethod(event.nativeEvent) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    if (props.allowLineBreaks && event.key === 'Enter' && event.shiftKey) return;
    event.preventDefault();
    event.stopPropagation();
    finish(true);
  }

  function handlePaste(event: ClipboardEvent<HTMLElement>) {
    event.preventDefault();
    event.stopPropagation();
    insertText(event.currentTarget, event.clipboardData.getData('text/plain').replace(/\s+/g, ' '));
  }

  /** The browser would add the look of the words, and a name is bold wherever it is pasted. */
  function copyPlainly(event: ClipboardEvent) {
    if (getIsSelectionCollapsed()) return;
    event.preventDefault();
    event.clipboardData.setData('text/plain', String(window.getSelection()));
    if (event.type === 'cut') document.execCommand('delete');
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: it must wrap and grow exactly like the text that it replaces
    <div
      ref={editorRef}
      className="text"
      contentEditable="plaintext-only"
      role="textbox"
      tabIndex={0}
      aria-label={label}
      enterKeyHint={enterKeyHint}
      onBeforeInput={(event) => {
        if (event.data.length > getRoomLeft(event.currentTarget)) event.preventDefault();
      }}
      onInput={(event) => change(event.currentTarget.textContent)}
      onKeyDown={handleKeyDown}
      onCopy={copyPlainly}
      onCut={copyPlainly}
      onPaste={handlePaste}
      onDoubleClick={stopEventPropagation}
      // A visit to another window leaves the editor the active element, and the edit goes on afterwards.
      onBlur={(event) => (document.activeElement === event.currentTarget ? save() : finish(false))}
    />
  );
}
