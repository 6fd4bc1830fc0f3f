import { type ContentState, EditorState } from 'draft-js';
import { useLayoutEffect } from 'react';
import { useUpdatedRef } from '#client/utils/react/useUpdatedRef.ts';
import type { RawContent } from '#common/documentEditor/rawContent.ts';
import { getFirstEntityInSelection } from '../customRichUtils/entities.ts';
import { toRawContent } from '../customRichUtils/rawConversion.ts';
import { forceFocus, selectInBlock } from '../customRichUtils/selection.ts';
import { type ActiveBlockEditor, getActiveBlockEditor, setActiveBlockEditor } from '../store/activeBlockEditor.ts';
import { editorStateChanged, editorStyleChange } from '../store/editorActions.ts';
import { editorStore, getEditorState } from '../store/editorStore.ts';
import type { EditingSession } from './editingSession.ts';

function createHandle(session: EditingSession, submit: () => void): ActiveBlockEditor {
  const getSelection = () => session.getEditorState().getSelection();
  const select = (selection = getSelection()) =>
    session.setEditorState(forceFocus(session.getEditorState(), selection));
  let known: { content: ContentState; raw: RawContent } | undefined;
  let isPaused = false;

  function resumeFocus() {
    isPaused = false;
    // The styles that were chosen for the next key are kept, because placing the caret forgets them.
    const nextStyles = session.getEditorState().getInlineStyleOverride();
    const focused = forceFocus(session.getEditorState(), getSelection());
    session.setEditorState(nextStyles ? EditorState.setInlineStyleOverride(focused, nextStyles) : focused);
  }

  return {
    submit,
    save: () => session.save(),
    focus: () => isPaused || select(),
    pauseFocus() {
      isPaused = true;
      return resumeFocus;
    },
    toggleStyle: (styleCommand) => editorStore.dispatch(editorStyleChange({ styleCommand })),
    hasRange: () => !getSelection().isCollapsed() || !!getFirstEntityInSelection(session.getEditorState()),
    collapseRange() {
      const range = getSelection();
      select(selectInBlock(range.getAnchorKey(), range.getAnchorOffset()));
      return !range.isCollapsed();
    },
    getContent() {
      const content = session.getEditorState().getCurrentContent();
      if (known?.content !== content) known = { content, raw: toRawContent(content) };
      return known.raw;
    },
  };
}

/** Mirrors the session into the editor store, takes over what commands do there, and saves when the editor goes. */
export function useActiveSession(session: EditingSession, submit: (() => void) | undefined) {
  const latestSubmit = useUpdatedRef(submit);

  useLayoutEffect(() => {
    const handle = createHandle(session, () => latestSubmit.current?.());
    function report() {
      setActiveBlockEditor(handle);
      editorStore.dispatch(editorStateChanged(session.getEditorState()));
    }
    function takeCommand() {
      const commanded = getEditorState();
      if (commanded && getActiveBlockEditor() === handle) session.setEditorState(commanded);
    }

    report();
    const stops = [session.subscribe(report), editorStore.subscribe(takeCommand)];
    window.addEventListener('beforeunload', session.saveAsShown);

    return () => {
      window.removeEventListener('beforeunload', session.saveAsShown);
      for (const stop of stops) stop();
      if (getActiveBlockEditor() === handle) {
        setActiveBlockEditor(undefined);
        editorStore.dispatch(editorStateChanged(null));
      }
      session.saveAsShown();
    };
  }, [session, latestSubmit]);
}
