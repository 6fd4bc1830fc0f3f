import type { Editor } from '@tiptap/core';
import { type RefObject, useLayoutEffect } from 'react';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { deepEqual } from '#common/utils/equality.ts';
import { useAppSelector } from '../../../store/storeHooks.ts';
import { selectIsRedoing, selectIsUndoing } from '../../../utils/undoRedo/undoRedoSelector.ts';
import type { TextProps } from '../elementTextTypes.ts';

/** Takes over changes from elsewhere. While the user edits, their text wins over all but the application's undo. */
export function useTiptapEditorPersistedContentSync(
  editor: Editor | undefined,
  content: JsonContent,
  knownContent: RefObject<RichText>,
  { isEditing, followsStoredText }: TextProps,
) {
  // Watched in its own right: a save that is undone in the same turn leaves `content` as it was.
  const isReplaying = useAppSelector((state) => selectIsUndoing(state) || selectIsRedoing(state));

  useLayoutEffect(() => {
    if (!editor || editor.isDestroyed) return;
    const synchroniser = editor.storage.externalStoreSynchroniser;
    const isFollowing = followsStoredText && synchroniser.isSaved(editor.state.doc);
    if (isEditing && !isReplaying && !isFollowing) return;
    if (!isEditing && synchroniser.flushUpdate(editor.state.doc)) return;
    if (deepEqual(content, knownContent.current)) return;
    knownContent.current = content;
    editor.commands.syncFromExternalStore(content);
  }, [editor, content, knownContent, isEditing, isReplaying, followsStoredText]);
}
