import type { Editor } from '@tiptap/core';
import { type RefObject, useEffect } from 'react';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { useDraft } from '../../../element/drafts/useDraft.ts';
import type { LiveTextProps, TextKind } from '../elementTextTypes.ts';

function toFields(content: RichText, kind: TextKind | undefined) {
  if (kind === 'title') return { title: getEditorJsonText(content) };
  return kind === 'caption' ? { caption: content } : { textContent: content };
}

/** What an editor has made of an element's text. Nothing for a text that belongs to no element. */
export const getTextEdit = (
  { elementId, kind }: Pick<LiveTextProps, 'elementId' | 'kind'>,
  text: RichText,
  before: RichText,
) => (elementId ? { elementId, changes: toFields(text, kind), before: toFields(before, kind) } : undefined);

/** Keeps what is typed into an element's text until it is saved, which is after a pause. */
export function useTextDraft(
  editor: Editor | undefined,
  props: Pick<LiveTextProps, 'elementId' | 'kind'>,
  knownContent: RefObject<JsonContent>,
) {
  const draft = useDraft(() => {
    const synchroniser = editor?.storage.externalStoreSynchroniser;
    if (!editor || !synchroniser || synchroniser.isSaved(editor.state.doc)) return undefined;
    return getTextEdit(props, synchroniser.readContent(editor.state.tr), knownContent.current);
  });

  const { elementId } = props;
  useEffect(() => {
    if (!elementId) return;
    editor?.on('update', draft.write);
    return () => void editor?.off('update', draft.write);
  }, [editor, elementId, draft]);

  return draft;
}
