import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference } from '#common/maths/geometry/point.ts';
import { getCanvasSize, getCanvasZoom } from '../../canvas/store/canvasSelector.ts';
import { CANVAS_VIEWPORT_ID } from '../../canvas/utils/canvasConstants.ts';
import { NO_DRAG_OFFSET } from '../../element/dnd/dragPositionUtils.ts';
import { isLineAffectedByDrag } from '../../element/dnd/elementDragUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { DragLayerBoundary } from './DragLayerBoundary.tsx';
import { useCurrentDrag } from './useCurrentDrag.ts';

/** Draws the moving lines in canvas coordinates. `scrollDiff` is how far the canvas has scrolled during the drag. */
type RenderLines = (scrollDiff: Point) => ReactNode;

/** A box that lies over the canvas viewport, scrolled and zoomed like it. */
function CanvasViewportReplica({ children }: { children: RenderLines }) {
  const size = useAppSelector(getCanvasSize);
  const { scale, translation } = useAppSelector(getCanvasZoom);
  const replicaRef = useRef<HTMLDivElement>(null);
  const [scrollDiff, setScrollDiff] = useState<Point>(NO_DRAG_OFFSET);

  useLayoutEffect(() => {
    const viewport = document.getElementById(CANVAS_VIEWPORT_ID);
    const replica = replicaRef.current;
    if (!viewport || !replica) return undefined;

    const { left, top } = viewport.getBoundingClientRect();
    const { clientWidth, clientHeight } = viewport;
    replica.style.cssText = `left: ${left}px; top: ${top}px; width: ${clientWidth}px; height: ${clientHeight}px`;

    const getScroll = () => ({ x: viewport.scrollLeft, y: viewport.scrollTop });
    const initialScroll = getScroll();
    const follow = () => {
      replica.scrollTo(viewport.scrollLeft, viewport.scrollTop);
      setScrollDiff(difference(initialScroll, getScroll()));
    };
    follow();
    viewport.addEventListener('scroll', follow, { passive: true });
    return () => viewport.removeEventListener('scroll', follow);
  }, []);

  const transform = `translate(${translation.x}px, ${translation.y}px) scale(${scale})`;
  return (
    <div ref={replicaRef} className="CanvasViewportReplica" data-ignore-touch-scroll>
      <div className="canvas-document-replica" style={{ ...size, transform }}>
        {children(scrollDiff)}
      </div>
    </div>
  );
}

/** Shown while a part of a line is dragged, or an element to which lines are attached. */
export function ConnectedElementDragLayer({
  currentBoardId,
  children,
}: {
  currentBoardId: string;
  children: RenderLines;
}) {
  const { item, itemType } = useCurrentDrag();
  if (!item || !isLineAffectedByDrag(item, itemType)) return null;

  return (
    <DragLayerBoundary className="ConnectedElementDragLayer">
      <CanvasViewportReplica key={currentBoardId}>{children}</CanvasViewportReplica>
    </DragLayerBoundary>
  );
}
