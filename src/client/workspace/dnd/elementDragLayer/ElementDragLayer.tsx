import { useLayoutEffect, useRef, useState } from 'react';
import { useDragDropManager } from 'react-dnd';
import { dragAndDropState } from '#client/element/dnd/dragAndDropStateSingleton.ts';
import { NO_DRAG_OFFSET } from '#client/element/dnd/dragPositionUtils.ts';
import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { scale, translate } from '#common/maths/geometry/point.ts';
import { chooseInterpolationStyle } from './dragPhysics.ts';
import { type DragFrame, followDrag } from './followDrag.ts';
import { type PreviewsProps, SelectedElementsDragPreviews } from './SelectedElementsDragPreviews.tsx';
import './ElementDragLayer.scss';

type ElementDragLayerProps = Omit<PreviewsProps, 'grabPoint'> & { areDnd3dEffectsEnabled?: boolean };
type Boxes = Record<'positioner' | 'resizer', HTMLElement>;

/**
 * Nodes that are written together all hold the same value, so the first one speaks for them.
 * A write, even of an equal value, can make the browser work out the style of every preview anew.
 */
function setStyle(nodes: Iterable<HTMLElement>, property: string, value: string) {
  for (const { style } of nodes) {
    if (style.getPropertyValue(property) === value) return;
    style.setProperty(property, value);
  }
}

const getGroupPositionStyle = ({ groupPosition: { x, y } }: DragFrame, sourceZoom: number) =>
  `translate(${x}px, ${y}px) scale(${sourceZoom})`;

const getGroupSizeStyle = ({ zoomScaleOnHoveredTarget }: DragFrame, sourceZoom: number) =>
  `scale(${zoomScaleOnHoveredTarget / sourceZoom})`;

/** From the pointer to the corner of a shrunken preview, so that what lies under the pointer can be read. */
const TARGET_GAP = { x: 12, y: 16 };

/** About this point, a preview that shrinks to half its size moves below the pointer. */
const getHoverTransformOrigin = (grabPoint: Point) => toOrigin(scale(2, translate(TARGET_GAP, grabPoint)));

const toOrigin = ({ x, y }: Point) => ({ transformOrigin: `${x}px ${y}px` });

function drawFrame({ positioner, resizer }: Boxes, frame: DragFrame, sourceZoom: number) {
  const { elementRotation, shadowIntensity, hoveredTypes } = frame;
  const className = ['ElementDragGroupPositioner', ...hoveredTypes].join(' ');
  if (positioner.className !== className) positioner.className = className;

  setStyle([positioner], 'transform', getGroupPositionStyle(frame, sourceZoom));
  setStyle([resizer], 'transform', getGroupSizeStyle(frame, sourceZoom));
  // The sheets and shadows get the angle themselves: an inherited one is worked out for every part of every preview.
  const rotation = `rotateX(${elementRotation.x}deg) rotateY(${elementRotation.y}deg)`;
  setStyle(resizer.querySelectorAll('.ElementDragPreview'), '--drag-preview-transform', rotation);
  setStyle(resizer.querySelectorAll('.drag-preview-shadow'), 'opacity', String(shadowIntensity));
}

/** The dragged group under the pointer. It is drawn once; from then on only a few styles change. */
export function ElementDragLayer({ areDnd3dEffectsEnabled = false, ...previewProps }: ElementDragLayerProps) {
  const { item } = previewProps;
  const monitor = useDragDropManager().getMonitor();
  const store = useAppStore();
  const positionerRef = useRef<HTMLDivElement>(null);
  const resizerRef = useRef<HTMLDivElement>(null);
  const [grabPoint] = useState(() =>
    scale(1 / item.zoomScaleOnDragSource, dragAndDropState.scaledGrabOffset ?? NO_DRAG_OFFSET),
  );

  useLayoutEffect(() => {
    const [positioner, resizer] = [positionerRef.current, resizerRef.current];
    const style = chooseInterpolationStyle(areDnd3dEffectsEnabled, item.draggedElements);
    const isTouch = platformSingleton.features.isTouch;
    return followDrag({ monitor, store, item, style, isTouch }, (frame) => {
      if (positioner && resizer) drawFrame({ positioner, resizer }, frame, item.zoomScaleOnDragSource);
    });
  }, [monitor, store, item, areDnd3dEffectsEnabled]);

  if (item.disableDragPreview) return null;

  return (
    <div className="ElementDragLayer ElementDragPreviewRotator" aria-hidden>
      <div ref={positionerRef} className="ElementDragGroupPositioner">
        <div ref={resizerRef} className="ElementDragGroupResizer" style={toOrigin(grabPoint)}>
          <div className="HoverTransformTarget" style={getHoverTransformOrigin(grabPoint)}>
            <SelectedElementsDragPreviews {...previewProps} grabPoint={grabPoint} />
          </div>
        </div>
      </div>
    </div>
  );
}
