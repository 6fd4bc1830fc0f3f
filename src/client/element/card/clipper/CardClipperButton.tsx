import { useRef, useState } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { TooltipSource } from '#client/components/tooltips/TooltipSource.tsx';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { useIsMountedRef } from '#client/utils/react/useIsMountedRef.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { editElement } from '../../actions/elementEditActions.ts';
import { DraggableElementCreationTool } from '../../dnd/DraggableElementCreationTool.tsx';
import { type Clip, commitClip } from './clipperActions.ts';
import './CardClipper.scss';

/** Turns a height in the window into one in pixels at zoom 1 from the top of the note that holds the node. */
export function toNoteHeight(node: Element | null | undefined, y: number) {
  const frame = node?.closest<HTMLElement>('.TiptapEditorContainer');
  if (!frame) return undefined;
  const { top, height } = frame.getBoundingClientRect();
  return height > 0 ? Math.round(((y - top) * frame.offsetHeight) / height) : undefined;
}

type Props = {
  className?: string;
  noteId: string;
  /** The height of the selection's middle. Without one there is no handle. */
  selectionTop: number | undefined;
  onClipStart: () => Clip;
  onClipEnd: () => void;
  onClick: () => void;
};

/** A handle beside the selected text, by which it is dragged out into a note of its own. With Alt it is copied. */
export function CardClipperButton({ className, noteId, selectionTop, onClipStart, onClipEnd, onClick }: Props) {
  const dispatch = useAppDispatch();
  const currentBoardId = useAppSelector(getCurrentBoardId);
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const isMounted = useIsMountedRef();
  // The handle keeps its place during a drag, which ends the editing.
  const [heldTop, setHeldTop] = useState<number>();
  const clip = useRef<Clip>(null);

  const top = heldTop ?? selectionTop;
  if (top === undefined || isMobile || !currentBoardId) return null;

  function startClip() {
    clip.current = onClipStart();
    setHeldTop(top);
    return { textContent: clip.current.clippedText };
  }

  function endClip() {
    const isAborted = clip.current !== null;
    clip.current = null;
    setHeldTop(undefined);
    onClipEnd();
    if (isAborted && isMounted.current) dispatch(editElement({ id: noteId }));
  }

  return (
    // biome-ignore lint/a11y: a click only gives the text its focus back
    <div className={classNames('CardClipper', className)} style={{ top }} onClick={onClick}>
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
          <div className="draggable-shadow">
            <Icon name="element-card" />
          </div>
        </TooltipSource>
      </DraggableElementCreationTool>
    </div>
  );
}
