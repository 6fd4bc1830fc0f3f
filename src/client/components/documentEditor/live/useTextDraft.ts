import type { Editor } from '@tiptap/core';
import { type RefObject, useEffect } from 'react';
import { toContentEdit, useDraft } from '#client/element/drafts/useDraft.ts';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { TextPlace } from '../elementTextTypes.ts';

/** What an editor has made of an element's text. Nothing for a text that belongs to no element. */
export function getTextEdit(place: TextPlace | undefined, text: RichText, before: RichText) {
  if (!place) return undefined;
  const { elementId, field } = place;
  const toFields = (content: RichText) => ({ [field]: field === 'title' ? getEditorJsonText(content) : content });
  return toContentEdit(elementId, toFields(text), toFields(before));
}

/** Keeps what is typed into an element's text until it is saved, which is after a pause. */
export function useTextDraft(
  editor: Editor | undefined,
  place: TextPlace | undefined,
  knownContent: RefObject<JsonContent>,
) {
  const draft = useDraft(() => {
    const synchroniser = editor?.storage.externalStoreSynchroniser;
    if (!editor || !synchroniser || synchroniser.isSaved(editor.state.doc)) return undefined;
    return getTextEdit(place, synchroniser.readContent(editor.state.tr), knownContent.current);
  });

  const hasPlace = !!place;
  useEffect(() => {
    if (!hasPlace) return;
    editor?.on('update', draft.write);
    return () => void editor?.off('update', draft.write);
  }, [editor, hasPlace, draft]);

  return draft;
}
