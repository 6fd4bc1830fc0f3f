import { type ContentState, Modifier } from 'draft-js';
import { useEffect, useState } from 'react';
import { clipRange, getSelectedTextContentState } from '#client/components/editor/customRichUtils/clipRange.ts';
import { toRawContent } from '#client/components/editor/customRichUtils/rawConversion.ts';
import { getBlockDiv } from '#client/components/editor/domUtils/getBlockDiv.ts';
import { DRAFT_ENTITY_MUTABILITY } from '#client/components/editor/draftjsConstants.ts';
import { ENTITIES } from '#client/components/editor/richText/richTextConstants.ts';
import { getActiveBlockEditor } from '#client/components/editor/store/activeBlockEditor.ts';
import { useActiveEditorState } from '#client/components/editor/store/editorStore.ts';
import { CardClipperButton, getPlaceInNote } from './CardClipperButton.tsx';

function getSelectionPlace(blockKey: string) {
  const selection = window.getSelection();
  if (!selection?.toString().trim()) return undefined;
  return getPlaceInNote(getBlockDiv(blockKey), selection.getRangeAt(0).getBoundingClientRect());
}

type Props = {
  noteId: string;
  /** Gets the text with the clipped part marked, for as long as the drag lasts. */
  onClipping: (marked: ContentState | undefined) => void;
};

export function BlockCardClipper({ noteId, onClipping }: Props) {
  const editorState = useActiveEditorState();
  const [selectionPlace, setSelectionPlace] = useState<ReturnType<typeof getSelectionPlace>>();

  // The selection can be measured only now that it is on the screen.
  useEffect(() => {
    const selection = editorState?.getSelection();
    setSelectionPlace(selection?.isCollapsed() === false ? getSelectionPlace(selection.getStartKey()) : undefined);
  }, [editorState]);

  function startClip() {
    if (!editorState) throw new Error('Only a text that is being edited can be clipped');
    getActiveBlockEditor()?.save();
    const content = editorState.getCurrentContent();
    const selection = editorState.getSelection();
    const entityKey = content.createEntity(ENTITIES.CLIP, DRAFT_ENTITY_MUTABILITY.MUTABLE).getLastCreatedEntityKey();
    onClipping(Modifier.applyEntity(content, selection, entityKey));
    return {
      clippedText: toRawContent(getSelectedTextContentState(content, selection)),
      remaining: toRawContent(clipRange(content, selection)),
    };
  }

  return (
    <CardClipperButton
      noteId={noteId}
      selectionPlace={editorState ? selectionPlace : undefined}
      onClipStart={startClip}
      onClipEnd={() => onClipping(undefined)}
      onClick={() => getActiveBlockEditor()?.focus()}
    />
  );
}
