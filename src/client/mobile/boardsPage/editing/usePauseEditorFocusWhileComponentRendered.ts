import { useEffect } from 'react';
import { useActiveTiptapEditorCallback } from '#client/components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { getActiveBlockEditor } from '#client/components/editor/store/activeBlockEditor.ts';

/** Keeps the on-screen keyboard down for as long as the view is shown. The caret then goes back to where it stood. */
export function usePauseEditorFocusWhileComponentRendered() {
  const focusNodeEditor = useActiveTiptapEditorCallback((editor) => editor?.isEditable && editor.commands.focus());

  useEffect(() => {
    const blockEditor = getActiveBlockEditor();
    const resumeBlockEditor = blockEditor?.pauseFocus();
    const paused = document.activeElement;
    if (paused instanceof HTMLElement) paused.blur();

    return () => {
      if (resumeBlockEditor && getActiveBlockEditor() === blockEditor) resumeBlockEditor();
      else if (!focusNodeEditor() && paused instanceof HTMLElement && paused.isContentEditable) paused.focus();
    };
  }, [focusNodeEditor]);
}
