import { type ComponentType, Fragment, type MouseEvent, memo, useLayoutEffect, useRef, useState } from 'react';
import { measurementsRegistry } from '../components/measurementsStore/measurementsRegistry.ts';
import { LoadablePointerLayer } from '../components/pointsOfInterest/LoadablePointerLayer.tsx';
import { isCurrentBoardCached, isCurrentBoardFetched } from '../element/board/boardSelector.ts';
import { useDraftRecovery } from '../element/drafts/useDraftRecovery.ts';
import { LoadableAnnotationEditor } from '../element/drawing/annotation/LoadableAnnotationEditor.tsx';
import { releaseAll } from '../element/selection/selectionActions.ts';
import { setFocusSection } from '../focus/focusActions.ts';
import {
  LoadableCanvasLiveCursors,
  LoadableLiveDrawings,
} from '../remoteActivity/liveCollaboration/loadableLiveViews.tsx';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';
import { showGuestAppRegistrationForm } from '../user/guestNavigationActions.ts';
import { classNames } from '../utils/classNames.ts';
import { useBooleanRatchet } from '../utils/react/useBooleanRatchet.ts';
import { WORKSPACE_SECTIONS } from '../workspace/workspaceConstants.ts';
import { blockTemplateInteractionSelector, isEditableSelector } from '../workspace/workspaceSelector.ts';
import { BodyBackgroundColor } from './BodyBackgroundColor.tsx';
import { CanvasContents } from './CanvasContents.tsx';
import { CanvasGrid } from './CanvasGrid.tsx';
import { CanvasScrollArea } from './CanvasScrollArea.tsx';
import { type CanvasNodes, isOnEmptyCanvas } from './canvasNodes.ts';
import { useCanvasDropTarget } from './dnd/useCanvasDropTarget.ts';
import { CanvasGrab } from './grab/CanvasGrab.tsx';
import { BoardEdge } from './keyboard/BoardEdge.tsx';
import { SelectionFollower } from './keyboard/SelectionFollower.tsx';
import { CanvasOverview } from './scale/CanvasOverview.tsx';
import { SelectionMarquee } from './selection/SelectionMarquee.tsx';
import { startCanvasMarquee } from './selection/startCanvasMarquee.ts';
import { isScaledSelector } from './store/canvasScaleSelector.ts';
import { getCanvasSizePojo } from './store/canvasSizeSelector.ts';
import { isCanvasZoomPlain } from './store/canvasZoomSelector.ts';
import { useCanvasDoubleClick } from './useCanvasDoubleClick.ts';
import { CANVAS_VIEWPORT_ID, EXPORT_ROOT_ELEMENT_ID } from './utils/canvasConstants.ts';
import { CanvasZoomProvider } from './zoom/CanvasZoomProvider.tsx';
import { ZoomCanvas } from './zoom/ZoomCanvas.tsx';
import './Canvas.scss';

type CanvasProps = { boardId: string; DebugOverlays?: ComponentType };

const hasBoardArrived = (state: RootState) => isCurrentBoardFetched(state) || isCurrentBoardCached(state);

function useCanvasNodes() {
  const canvasViewportRef = useRef<HTMLDivElement>(null);
  const scrollAreaRef = useRef<HTMLDivElement>(null);
  const canvasDocumentRef = useRef<HTMLDivElement>(null);
  const [nodes, setNodes] = useState<CanvasNodes>();

  useLayoutEffect(() => {
    const [viewport, scrollArea, canvasDocument] = [
      canvasViewportRef.current,
      scrollAreaRef.current,
      canvasDocumentRef.current,
    ];
    if (!viewport || !scrollArea || !canvasDocument) return undefined;
    setNodes({ viewport, scrollArea, canvasDocument });
    measurementsRegistry.registerCanvasViewport(viewport);
    return measurementsRegistry.removeCanvasViewport;
  }, []);

  return { canvasViewportRef, scrollAreaRef, canvasDocumentRef, nodes };
}

function CanvasPresentational({ boardId, DebugOverlays }: CanvasProps) {
  const dispatch = useAppDispatch();
  const { canvasViewportRef, scrollAreaRef, canvasDocumentRef, nodes } = useCanvasNodes();
  const canvasSize = useAppSelector(getCanvasSizePojo);
  const isZoomPlain = useAppSelector(isCanvasZoomPlain);
  const isEditable = useAppSelector(isEditableSelector);
  const isInteractionBlocked = useAppSelector(blockTemplateInteractionSelector);
  // A board that has arrived stays: fetched again, it keeps its elements, and with them the text that is being typed.
  const hasArrived = useBooleanRatchet(useAppSelector(hasBoardArrived));
  const [selectionMarqueeActive, setSelectionMarqueeActive] = useState(false);
  useCanvasDropTarget({ boardId, canvasViewportRef, canvasDocumentRef });
  const createNoteAtClick = useCanvasDoubleClick();
  useDraftRecovery(boardId);

  const handleMouseDown = (event: MouseEvent) => {
    if (isOnEmptyCanvas(event)) dispatch(releaseAll(event));
  };

  const setFocusOnCanvas = () => dispatch(setFocusSection(WORKSPACE_SECTIONS.CANVAS));

  const handleUse = (rightClick?: Event) => {
    setFocusOnCanvas();
    void dispatch(showGuestAppRegistrationForm(rightClick));
  };

  return (
    // biome-ignore lint/a11y: the keyboard reaches the canvas through the workspace's shortcuts
    <div
      ref={canvasViewportRef}
      id={CANVAS_VIEWPORT_ID}
      className={classNames('CanvasViewport', {
        'hide-grid': !isZoomPlain,
        'selection-marquee-active': selectionMarqueeActive,
      })}
      data-scrollable
      onMouseDown={handleMouseDown}
      // An element stops the click that selects it.
      onClickCapture={setFocusOnCanvas}
      onClick={() => handleUse()}
      onDoubleClick={(event) => isOnEmptyCanvas(event) && createNoteAtClick(event)}
      onContextMenu={({ nativeEvent }) => handleUse(nativeEvent)}
      onDrop={() => handleUse()}
    >
      {nodes && <ZoomCanvas nodes={nodes} />}
      <CanvasScrollArea ref={scrollAreaRef}>
        <div ref={canvasDocumentRef} id={EXPORT_ROOT_ELEMENT_ID} className="canvas-document" style={canvasSize}>
          <CanvasGrid />
          <BoardEdge edge="start" />
          <div className="canvas-elements" inert={isInteractionBlocked}>
            <CanvasZoomProvider>
              {nodes && hasArrived && <CanvasContents boardId={boardId} nodes={nodes} />}
            </CanvasZoomProvider>
          </div>
          <BoardEdge edge="end" />
          <SelectionFollower />
          {hasArrived && <LoadableAnnotationEditor boardId={boardId} />}
          <LoadableLiveDrawings />
          {DebugOverlays && <DebugOverlays />}
          {nodes && <LoadableCanvasLiveCursors viewport={nodes.viewport} />}
        </div>
        {nodes && isEditable && (
          <SelectionMarquee
            surfaceRef={scrollAreaRef}
            start={(_surface, marquee) => startCanvasMarquee(nodes, marquee)}
            setSelectionMarqueeActive={setSelectionMarqueeActive}
          />
        )}
        {nodes && <CanvasGrab viewport={nodes.viewport} />}
      </CanvasScrollArea>
      {nodes && <LoadablePointerLayer viewport={nodes.viewport} />}
      <BodyBackgroundColor />
    </div>
  );
}

/** The current board's canvas. Each board gets a new one, so that no listener or pending frame outlives its board. */
export const Canvas = memo(function Canvas({ boardId, DebugOverlays }: CanvasProps) {
  const isScaled = useAppSelector(isScaledSelector);
  return (
    <Fragment key={boardId}>
      <CanvasPresentational {...{ boardId, DebugOverlays }} />
      {isScaled && <CanvasOverview boardId={boardId} />}
    </Fragment>
  );
});
