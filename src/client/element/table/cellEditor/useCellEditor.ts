import type { Editor } from '@tiptap/core';
import { Selection } from '@tiptap/pm/state';
import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { createElementEditor } from '#client/components/documentEditor/live/createElementEditor.ts';
import { useSyncTiptapActiveEditorState } from '#client/components/documentEditor/live/useSyncTiptapActiveEditorState.ts';
import { convertDraftInlineStyleToTiptapMark } from '#common/documentEditor/conversion/convertDraftMarks.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import {
  type CellEditorHandlers,
  getCellEditorExtensions,
  getCellText,
  replaceCellText,
} from './cellEditorExtensions.ts';

type CellStart = { content: JsonContent; textStyle?: string[]; typed?: string; caretFromEnd?: number };

/** The text, and the offsets of what is selected in it. */
export type CellDraft = { text: string; start: number; end: number };

export const readDraft = ({ state: { doc, selection } }: Editor): CellDraft => ({
  text: getCellText(doc),
  start: Math.max(0, selection.from - 1),
  end: Math.min(selection.to, doc.content.size - 1) - 1,
});

/** What was typed over the cell takes the place of its text as an edit, so that undo brings that back. */
function startTyping(editor: Editor, { textStyle = [], typed, caretFromEnd = 0 }: CellStart) {
  const { state, view, schema } = editor;
  const caret = Math.max(0, state.doc.content.size - caretFromEnd);
  const tr = state.tr.setSelection(Selection.near(state.doc.resolve(caret)));
  const marks = textStyle.flatMap((style) => convertDraftInlineStyleToTiptapMark(style) ?? []);
  const { length } = getCellText(state.doc);
  if (!length || typed !== undefined) tr.setStoredMarks(marks.map((mark) => schema.markFromJSON(mark)));
  view.dispatch(tr);
  if (typed !== undefined) replaceCellText(editor, 0, length, typed);
  view.focus();
}

/** An editor that has the keyboard from the first paint on, and saves when it goes or the page closes. */
export function useCellEditor(start: CellStart, handlers: RefObject<CellEditorHandlers>) {
  const nodeRef = useRef<HTMLDivElement>(null);
  const editorRef = useRef<Editor>(undefined);
  const [draft, setDraft] = useState<CellDraft>();

  useLayoutEffect(() => {
    if (!nodeRef.current) return;
    const extensions = getCellEditorExtensions(() => handlers.current);
    const editor = createElementEditor(nodeRef.current, extensions, start.content);
    editorRef.current = editor;
    editor.setEditable(true, false);
    editor.on('transaction', () => setDraft(readDraft(editor)));
    startTyping(editor, start);

    const save = () => handlers.current.onSave();
    window.addEventListener('beforeunload', save);
    return () => {
      window.removeEventListener('beforeunload', save);
      save();
      // The editor ends once it is off the page: there, the end of focused text has the whole table laid out.
      queueMicrotask(() => editor.destroy());
    };
  }, [start, handlers]);

  useSyncTiptapActiveEditorState(draft && editorRef.current, true);
  return { nodeRef, editorRef, draft };
}
