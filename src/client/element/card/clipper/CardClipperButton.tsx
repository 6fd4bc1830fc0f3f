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

/** The middle of the selected text, from the top of its note, and its height; both in pixels at zoom 1. */
type SelectionPlace = { middle: number; height: number };

/** Finds the place in the note that holds the node. The text's top and bottom are those in the window. */
export function getPlaceInNote(node: Element | null | undefined, text: Pick<DOMRect, 'top' | 'bottom'>) {
  const frame = node?.closest<HTMLElement>('.TiptapEditorContainer');
  if (!frame) return undefined;
  const { top, height } = frame.getBoundingClientRect();
  const toNotePixels = (length: number) => Math.round((length * frame.offsetHeight) / height);
  const middle = (text.top + text.bottom) / 2;
  return height > 0 ? { middle: toNotePixels(middle - top), height: toNotePixels(text.bottom - text.top) } : undefined;
}

type Props = {
  className?: string;
  noteId: string;
  /** Without one there is no handle. */
  selectionPlace: SelectionPlace | undefined;
  onClipStart: () => Clip;
  onClipEnd: () => void;
  onClick: () => void;
};

/** A handle beside the selected text, by which it is dragged out into a note of its own. With Alt it is copied. */
export function CardClipperButton({ className, noteId, selectionPlace, onClipStart, onClipEnd, onClick }: Props) {
  const dispatch = useAppDispatch();
  const currentBoardId = useAppSelector(getCurrentBoardId);
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const isMounted = useIsMountedRef();
  // The handle keeps its place during a drag, which ends the editing.
  const [heldPlace, setHeldPlace] = useState<SelectionPlace>();
  const clip = useRef<Clip>(null);

  const place = heldPlace ?? selectionPlace;
  if (!place || isMobile || !currentBoardId) return null;

  function startClip() {
    clip.current = onClipStart();
    setHeldPlace(place);
    return { textContent: clip.current.clippedText };
  }

  function endClip() {
    const isAborted = clip.current !== null;
    clip.current = null;
    setHeldPlace(undefined);
    onClipEnd();
    if (isAborted && isMounted.current) dispatch(editElement({ id: noteId }));
  }

  return (
    // biome-ignore lint/a11y: a click only gives the text its focus back
    <div className={classNames('CardClipper', className)} style={{ top: place.middle }} onClick={onClick}>
      <DraggableElementCreationTool
        className="CardClipperButton"
        elementType={ElementType.CARD_TYPE}
        creationSource={ElementCreationSource.CLIPPER}
        currentBoardId={currentBoardId}
        getDefaultContent={startClip}
        // The handle is at the note's right edge, but the new note begins over the text that it takes.
        getElementOffset={({ gridSize }) => ({ x: -29 * gridSize, y: 2 - place.height / 2 })}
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
