import type { Editor } from '@tiptap/core';
import { useActiveTiptapEditorCallback } from '#client/components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { getActiveBlockEditor } from '#client/components/editor/store/activeBlockEditor.ts';
import { Icon } from '#client/components/icons/Icon.tsx';
import { finishCurrentEditing } from '#client/element/editing/currentlyEditingActions.ts';
import { deselectAllElements } from '#client/element/selection/selectionActions.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { type ToolbarList, ToolbarListType } from '../../toolbarTypes.ts';
import { ToolbarTool } from '../ToolbarTool.tsx';

/** Answers whether there was a range to collapse. */
function collapseTextEditorRange(editor?: Editor) {
  if (!editor) return !!getActiveBlockEditor()?.collapseRange();
  if (editor.state.selection.empty) return false;
  return editor.commands.setTextSelection(editor.state.selection.anchor);
}

/** Goes one step back: from a range of text to the caret, from editing to the selection, from that to none. */
export function ToolbarDismissButton({ activeToolbar: { type } }: { activeToolbar: ToolbarList }) {
  const dispatch = useAppDispatch();
  const collapseRange = useActiveTiptapEditorCallback(collapseTextEditorRange);

  function dismiss() {
    const isEditing = type === ToolbarListType.EDITING || type === ToolbarListType.EDITING_RANGE;
    if (isEditing && collapseRange()) return;
    // Beside a text without tools of its own, such as a board's name, stand those of the selection.
    dispatch(finishCurrentEditing());
    if (!isEditing) dispatch(deselectAllElements());
  }

  return (
    <ToolbarTool className="ToolbarDismissTool" name="Back" onClick={dismiss} preventFocusChange>
      <Icon name="toolbar-dismiss" />
    </ToolbarTool>
  );
}
