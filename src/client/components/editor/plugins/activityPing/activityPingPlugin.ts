import { isEmptyEditor } from '../../customRichUtils/blocks.ts';
import type { EditorPlugin } from '../pluginTypes.ts';

/** Tells the owner of every change, pastes and removals too. */
export const activityPingPlugin: EditorPlugin = {
  onContentChange(editorState, { getProps }) {
    const isEmpty = isEmptyEditor(editorState);
    // An emptied draft is forgotten at once, so the editor must not go on taking the old one for stored.
    if (isEmpty) getProps().saveCurrentContent();
    getProps().onActivity?.(isEmpty);
  },
};
