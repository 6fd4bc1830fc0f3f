import type { Editor } from '@tiptap/core';

const SET_ACTIVE_TIPTAP_EDITOR = 'SET_ACTIVE_TIPTAP_EDITOR';

/** An editor changes in place, so each report gets a new wrapper: that makes the selectors run again. */
type ActiveTiptapEditor = { instance: Editor } | null;
type TiptapEditorState = { activeEditor: ActiveTiptapEditor };

export const setActiveTiptapEditor = (activeEditor: Editor | null) =>
  ({ type: SET_ACTIVE_TIPTAP_EDITOR, activeEditor }) as const;

export function rootTiptapEditorStoreReducer(
  state: TiptapEditorState = { activeEditor: null },
  action: ReturnType<typeof setActiveTiptapEditor>,
): TiptapEditorState {
  if (action.type !== SET_ACTIVE_TIPTAP_EDITOR) return state;
  return { activeEditor: action.activeEditor ? { instance: action.activeEditor } : null };
}

/** An editor is gone a little before that is reported. */
export const getActiveTiptapEditor = ({ activeEditor }: TiptapEditorState) =>
  activeEditor?.instance.isDestroyed ? null : activeEditor;
