import type { HTMLAttributes, RefAttributes } from 'react';
import { useLiveZoomScale } from '#client/canvas/zoom/useLiveZoomScale.ts';
import { classNames } from '#client/utils/classNames.ts';
import { stopEventPropagation } from '#client/utils/dom/domUtil.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import './DragHandle.scss';

type DragHandleProps = HTMLAttributes<HTMLDivElement> & RefAttributes<HTMLDivElement> & { pos: Point };

/** The handle has the same size on screen at every zoom. A press on it neither selects nor moves an element. */
export function DragHandle({ pos, className, ...attributes }: DragHandleProps) {
  const zoomScale = useLiveZoomScale();
  const events = { onMouseDown: stopEventPropagation, onDoubleClick: stopEventPropagation, ...attributes };

  return (
    <div
      className={classNames('DragHandle hit-area', className)}
      style={{ left: pos.x, top: pos.y, scale: String(1 / zoomScale) }}
      data-no-drag
      {...events}
    />
  );
}
