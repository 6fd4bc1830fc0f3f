import type { Editor } from '@tiptap/core';
import { useEffect } from 'react';
import { rafThrottle } from '#client/utils/animationFrames.ts';
import { setActiveTiptapEditor } from '../store/activeTiptapEditor.ts';
import { useTiptapEditorStore } from '../store/tiptapEditorStoreHooks.ts';

/** Reports the editor to the side store while it is being edited: at once, and then once a frame as it changes. */
export function useSyncTiptapActiveEditorState(editor: Editor | undefined, isEditing: boolean) {
  const store = useTiptapEditorStore();

  useEffect(() => {
    if (!editor || !isEditing) return;
    const report = () => void store.dispatch(setActiveTiptapEditor(editor));
    const reportSoon = rafThrottle(report);
    report();
    editor.on('transaction', reportSoon);

    return () => {
      editor.off('transaction', reportSoon);
      reportSoon.cancel();
      // The next editor may have reported already.
      if (store.getState().activeEditor?.instance === editor) store.dispatch(setActiveTiptapEditor(null));
    };
  }, [editor, isEditing, store]);
}
