import type { Editor } from '@tiptap/core';
import { useTiptapActiveEditorSelector } from '#client/components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { CardClipperButton, toNoteHeight } from './CardClipperButton.tsx';
import { isVisibleSelection, splitOffSelection } from './splitOffSelection.ts';

function getSelectionMiddle({ state, view }: Editor) {
  if (!isVisibleSelection(state)) return undefined;
  const middle = (view.coordsAtPos(state.selection.from).top + view.coordsAtPos(state.selection.to, -1).bottom) / 2;
  return toNoteHeight(view.dom, middle);
}

type Props = { editor: Editor; noteId: string; isEditing: boolean };

export function CardClipper({ editor, noteId, isEditing }: Props) {
  const selectionTop = useTiptapActiveEditorSelector((active) =>
    active === editor ? getSelectionMiddle(editor) : undefined,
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
      selectionTop={isEditing ? selectionTop : undefined}
      onClipStart={startClip}
      onClipEnd={() => editor.isDestroyed || editor.commands.unmarkSelection()}
      onClick={() => editor.commands.focus()}
    />
  );
}
