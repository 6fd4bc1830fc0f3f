import type { Editor } from '@tiptap/core';
import { useRef, useState } from 'react';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { useTiptapActiveEditorSelector } from '../../../components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { Icon } from '../../../components/icons/Icon.tsx';
import { TooltipSource } from '../../../components/tooltips/TooltipSource.tsx';
import { getCurrentBoardId } from '../../../currentBoard/currentBoardIdSelector.ts';
import { selectIsMobileAppMode } from '../../../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { editElement } from '../../actions/elementEditActions.ts';
import { DraggableElementCreationTool } from '../../dnd/DraggableElementCreationTool.tsx';
import { commitClip } from './clipperActions.ts';
import { type Clip, isVisibleSelection, splitOffSelection } from './splitOffSelection.ts';
import './CardClipper.scss';

/** The middle of the selection, in pixels at zoom 1 from the top of the note. */
function getSelectionMiddle({ state, view }: Editor) {
  const frame = view.dom.closest<HTMLElement>('.TiptapEditorContainer');
  if (!frame || !isVisibleSelection(state)) return undefined;
  const { top, height } = frame.getBoundingClientRect();
  const middle = (view.coordsAtPos(state.selection.from).top + view.coordsAtPos(state.selection.to, -1).bottom) / 2;
  return height > 0 ? Math.round(((middle - top) * frame.offsetHeight) / height) : undefined;
}

type Props = { editor: Editor; noteId: string; isEditing: boolean };

/** A handle beside the selected text, by which it is dragged out into a note of its own. With Alt it is copied. */
export function CardClipper({ editor, noteId, isEditing }: Props) {
  const dispatch = useAppDispatch();
  const currentBoardId = useAppSelector(getCurrentBoardId);
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const selectionTop = useTiptapActiveEditorSelector((active) =>
    active === editor ? getSelectionMiddle(editor) : undefined,
  );
  // A drag ends the editing, and the handle has to outlast that.
  const [heldTop, setHeldTop] = useState<number>();
  const clip = useRef<Clip>(null);

  const top = heldTop ?? (isEditing ? selectionTop : undefined);
  if (top === undefined || isMobile || !currentBoardId) return null;

  function startClip() {
    editor.commands.flushPendingUpdate();
    clip.current = splitOffSelection(editor.state);
    editor.commands.markSelection('clipped-text');
    setHeldTop(top);
    return { textContent: clip.current.clipped };
  }

  function endClip() {
    const isAborted = clip.current !== null;
    clip.current = null;
    setHeldTop(undefined);
    if (editor.isDestroyed) return;
    editor.commands.unmarkSelection();
    if (isAborted) dispatch(editElement({ id: noteId }));
  }

  return (
    // biome-ignore lint/a11y: a click only gives the text its focus back
    <div className="CardClipper" style={{ top }} onClick={() => editor.commands.focus()}>
      <DraggableElementCreationTool
        className="CardClipperButton"
        elementType={ElementType.CARD_TYPE}
        creationSource={ElementCreationSource.CLIPPER}
        currentBoardId={currentBoardId}
        getDefaultContent={startClip}
        customOnDrop={({ location }) => {
          if (clip.current) dispatch(commitClip(noteId, clip.current, location));
          clip.current = null;
        }}
        onDragEnd={endClip}
      >
        <TooltipSource tooltipText="Drag out to make a new note" enabled triggerOnMouseEnter hideOnEvent="pointerdown">
          <div>
            <Icon name="element-card" />
          </div>
        </TooltipSource>
      </DraggableElementCreationTool>
    </div>
  );
}
