import type { Editor } from '@tiptap/core';
import { type RefObject, useEffect } from 'react';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { useDraft } from '../../../element/drafts/useDraft.ts';
import type { LiveTextProps, TextKind } from '../elementTextTypes.ts';

function toFields(content: JsonContent, kind: TextKind | undefined) {
  if (kind === 'title') return { title: getEditorJsonText(content) };
  return kind === 'caption' ? { caption: content } : { textContent: content };
}

/** Keeps what is typed into an element's text until it is saved, which is after a pause. */
export function useTextDraft(
  editor: Editor | undefined,
  { elementId, kind }: Pick<LiveTextProps, 'elementId' | 'kind'>,
  knownContent: RefObject<JsonContent>,
) {
  const draft = useDraft(() => {
    const synchroniser = editor?.storage.externalStoreSynchroniser;
    if (!elementId || !editor || !synchroniser || synchroniser.isSaved(editor.state.doc)) return undefined;
    const text = synchroniser.readContent(editor.state.tr);
    return { elementId, changes: toFields(text, kind), before: toFields(knownContent.current, kind) };
  });

  useEffect(() => {
    if (!elementId) return;
    editor?.on('update', draft.write);
    return () => void editor?.off('update', draft.write);
  }, [editor, elementId, draft]);

  return draft;
}
