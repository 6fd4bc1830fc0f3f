import type { Editor, Extensions } from '@tiptap/core';
import { type ReactNode, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { useUpdatedRef } from '#client/utils/react/useUpdatedRef.ts';
import { useUpdateEffect } from '#client/utils/react/useUpdateEffect.ts';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import { type JsonContent, JsonMarkType } from '#common/documentEditor/jsonContent.ts';
import { mergeTexts } from '#common/documentEditor/merge/mergeTexts.ts';
import type { LiveTextProps } from '../elementTextTypes.ts';
import type { GetTextProps } from '../extensions/commonExtensions.ts';
import { MentionSuggestions } from '../mentions/MentionSuggestions.tsx';
import { createElementEditor } from './createElementEditor.ts';
import { useSearchHighlights } from './useSearchHighlights.ts';
import { useSyncTiptapActiveEditorState } from './useSyncTiptapActiveEditorState.ts';
import { useTextDraft } from './useTextDraft.ts';
import { useTiptapEditorFocus } from './useTiptapEditorFocus.ts';
import { useTiptapEditorPersistedContentSync } from './useTiptapEditorPersistedContentSync.ts';

type Props = LiveTextProps & {
  getExtensions: (getProps: GetTextProps) => Extensions;
  /** What works on the editor from beside its text. */
  children?: (editor: Editor) => ReactNode;
};

/** The editor of one text. It is made before the first paint, and hands over its text when it goes. */
export function LiveText({ getExtensions, children, ...props }: Props) {
  const { content, isEditing, startCaret, editorRef, placeholder } = props;
  const [editor, setEditor] = useState<Editor>();
  const nodeRef = useRef<HTMLDivElement>(null);
  const latest = useUpdatedRef(props);
  /** What the editor last took from the store or gave to it. */
  const knownContent = useRef(content);
  /** What has arrived from elsewhere while the editor could not take it over. */
  const heldBackContent = useRef<JsonContent>(undefined);
  const draft = useTextDraft(editor, props.place, knownContent);

  useLayoutEffect(() => {
    if (!nodeRef.current) return;
    function saveContent(saved: RichText, transactionId?: number) {
      const [base, edited, heldBack] = [knownContent.current, toTiptapContent(saved), heldBackContent.current];
      knownContent.current = edited;
      if (heldBack) heldBackContent.current = mergeTexts(base, edited, heldBack);
      latest.current.saveContent(heldBackContent.current ?? edited, transactionId);
      draft.clearIfSaved();
    }
    const extensions = getExtensions(() => ({ ...latest.current, saveContent }));
    const created = createElementEditor(nodeRef.current, extensions, knownContent.current);
    setEditor(created);
    return () => created.destroy();
  }, [getExtensions, latest, draft]);

  // An empty transaction has the placeholder drawn anew.
  useUpdateEffect(() => editor?.view.dispatch(editor.state.tr), [placeholder]);
  useImperativeHandle(editorRef, () => nodeRef.current as HTMLDivElement, []);
  useTiptapEditorPersistedContentSync(editor, content, knownContent, heldBackContent, isEditing);
  useTiptapEditorFocus(editor, isEditing, startCaret);
  useSyncTiptapActiveEditorState(editor, isEditing);
  useSearchHighlights(editor, props.searchQuery);

  return (
    <>
      <div ref={nodeRef} />
      {editor && children?.(editor)}
      {isEditing && editor?.schema.marks[JsonMarkType.textMention] && <MentionSuggestions editor={editor} />}
    </>
  );
}
