import type { Editor } from '@tiptap/core';
import { type RefObject, useLayoutEffect, useState } from 'react';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { selectIsUndoingOrRedoing } from '#client/utils/undoRedo/undoRedoSelector.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { mergeTexts } from '#common/documentEditor/merge/mergeTexts.ts';
import { deepEqual } from '#common/utils/equality.ts';
import { readCaret } from './freshCaret.ts';

/** Another text under a word that is still being composed would end the composition. */
function useIsComposing(editor: Editor | undefined) {
  const [isComposing, setIsComposing] = useState(false);

  useLayoutEffect(() => {
    if (!editor || editor.isDestroyed) return;
    const { dom } = editor.view;
    let timer: ReturnType<typeof setTimeout> | undefined;
    function start() {
      clearTimeout(timer);
      setIsComposing(true);
    }
    function end() {
      // The editor itself reads the composed text a moment after the end.
      timer = setTimeout(() => setIsComposing(false), 100);
    }
    dom.addEventListener('compositionstart', start);
    dom.addEventListener('compositionend', end);
    return () => {
      clearTimeout(timer);
      dom.removeEventListener('compositionstart', start);
      dom.removeEventListener('compositionend', end);
    };
  }, [editor]);

  return isComposing;
}

/** Takes over changes from elsewhere. What the user has typed since is laid over them, except for an undo. */
export function useTiptapEditorPersistedContentSync(
  editor: Editor | undefined,
  content: JsonContent,
  knownContent: RefObject<JsonContent>,
  heldBackContent: RefObject<JsonContent | undefined>,
  isEditing: boolean,
) {
  // Undo and redo are watched too: a save that is undone in the same turn leaves `content` as it was.
  const isUndoingOrRedoing = useAppSelector(selectIsUndoingOrRedoing);
  const isComposing = useIsComposing(editor);

  useLayoutEffect(() => {
    if (!editor || editor.isDestroyed) return;
    heldBackContent.current = isComposing && !deepEqual(content, knownContent.current) ? content : undefined;
    if (isComposing) return;
    if (!isEditing && editor.storage.externalStoreSynchroniser.flushUpdate(editor.state.tr)) return;
    if (deepEqual(content, knownContent.current)) return;
    readCaret(editor.view);
    const edited = isUndoingOrRedoing
      ? content
      : mergeTexts(
          knownContent.current,
          editor.storage.externalStoreSynchroniser.readContent(editor.state.tr),
          content,
        );
    knownContent.current = content;
    editor.commands.syncFromExternalStore(content, edited, isUndoingOrRedoing);
  }, [editor, content, knownContent, heldBackContent, isEditing, isUndoingOrRedoing, isComposing]);
}
