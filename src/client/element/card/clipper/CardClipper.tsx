import type { Editor } from '@tiptap/core';
import { useTiptapActiveEditorSelector } from '#client/components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { CardClipperButton, getPlaceInNote } from './CardClipperButton.tsx';
import { isVisibleSelection, splitOffSelection } from './splitOffSelection.ts';

function getSelectionPlace({ state, view }: Editor) {
  if (!isVisibleSelection(state)) return undefined;
  const { top } = view.coordsAtPos(state.selection.from);
  const { bottom } = view.coordsAtPos(state.selection.to, -1);
  return getPlaceInNote(view.dom, { top, bottom });
}

type Props = { editor: Editor; noteId: string; isEditing: boolean };

export function CardClipper({ editor, noteId, isEditing }: Props) {
  const selectionPlace = useTiptapActiveEditorSelector((active) =>
    active === editor ? getSelectionPlace(editor) : undefined,
  );

  function startClip() {
    editor.commands.flushPendingUpdate();
    const clip = splitOffSelection(editor.state);
    editor.commands.markSelection('clipped-text');
    return clip;
  }

  return (
    <CardClipperButton
      className="CardClipperTiptapContents"
      noteId={noteId}
      selectionPlace={isEditing ? selectionPlace : undefined}
      onClipStart={startClip}
      onClipEnd={() => editor.isDestroyed || editor.commands.unmarkSelection()}
      onClick={() => editor.commands.focus()}
    />
  );
}
