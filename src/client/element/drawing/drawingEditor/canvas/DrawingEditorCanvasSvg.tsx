import { type MouseEvent, type PointerEvent, type ReactNode, type TouchEvent, useRef } from 'react';
import { preventFling } from '#client/utils/dom/touchEventUtil.ts';
import { DOM_POINTER_TYPES } from '#client/utils/domConstants.ts';
import { getViewBox } from '#client/utils/svgUtils.ts';
import type { FreehandPoint } from '#common/drawings/drawingModel.ts';
import { roundFreehandPoint } from '#common/drawings/pathGeometry.ts';
import type { Point, Size } from '#common/maths/geometry/geometryTypes.ts';
import { roundDecimal } from '#common/maths/roundToStep.ts';
import { POINTER_REACH } from '../drawingEditorConstants.ts';
import type { DrawingEditor } from '../useDrawingEditor.ts';

/** `viewBox` is the part of the drawing that the canvas shows. */
export type CanvasModeProps = { editor: DrawingEditor; viewBox: Point & Size };

/** All is in the drawing's units. `trail` is the way since the last report, and ends with `point`. */
export type PointerInput = {
  point: FreehandPoint;
  trail: FreehandPoint[];
  unitsPerPixel: number;
  reach: number;
  isAdding: boolean;
};

type PointerHandlers = {
  onPress: (input: PointerInput) => void;
  onDrag: (input: PointerInput) => void;
  onRelease?: (input: PointerInput) => void;
  /** Called when the press was not meant for drawing after all. */
  onCancel?: () => void;
  /** Called without input when the pointer has left. */
  onHover?: (input?: PointerInput) => void;
  onMouseDoubleClick?: (input: PointerInput) => void;
};

type DrawingEditorCanvasSvgProps = CanvasModeProps & PointerHandlers & { className: string; children: ReactNode };

/** A second finger that lands this soon after the first makes a gesture of the two. */
const GESTURE_TIME = 200;

const getPointerEventPressure = ({ pointerType, pressure }: globalThis.PointerEvent) =>
  pointerType === DOM_POINTER_TYPES.PEN ? roundDecimal(pressure, 2) : 0;

/** Reads where the pointer is. The surface is measured each time, so that this holds through any scroll and zoom. */
function readInput(event: MouseEvent | PointerEvent, viewBox: Point & Size): PointerInput {
  const { left, top, width } = event.currentTarget.getBoundingClientRect();
  const unitsPerPixel = viewBox.width / width;
  const getPointerEventDetail = (each: globalThis.PointerEvent) =>
    roundFreehandPoint([
      viewBox.x + (each.clientX - left) * unitsPerPixel,
      viewBox.y + (each.clientY - top) * unitsPerPixel,
      getPointerEventPressure(each),
    ]);

  const native = event.nativeEvent as globalThis.PointerEvent;
  const point = getPointerEventDetail(native);
  const between = native.getCoalescedEvents?.().slice(0, -1) ?? [];
  const isAdding = event.shiftKey || event.metaKey || event.ctrlKey;
  return {
    point,
    trail: [...between.map(getPointerEventDetail), point],
    unitsPerPixel,
    reach: POINTER_REACH * unitsPerPixel,
    isAdding,
  };
}

/** Follows one pointer at a time. A pen takes over from the hand that holds it. */
export function DrawingEditorCanvasSvg({
  editor,
  viewBox,
  className,
  children,
  ...handlers
}: DrawingEditorCanvasSvgProps) {
  const press = useRef<{ pointerId: number; pointerType: string; timeStamp: number }>(undefined);
  const lastPointerType = useRef<string>(undefined);

  function cancel() {
    press.current = undefined;
    handlers.onCancel?.();
  }

  function handlePointerDown(event: PointerEvent) {
    const { pointerId, pointerType, timeStamp } = event;
    const held = press.current;
    lastPointerType.current = pointerType;
    if (event.button !== 0 || (pointerType === 'touch' && editor.isPenMode())) return;

    if (held && pointerType === 'touch') {
      if (held.pointerType === 'touch' && timeStamp - held.timeStamp < GESTURE_TIME) cancel();
      return;
    }
    if (held) cancel();
    if (pointerType === 'touch' && !event.isPrimary) return;

    press.current = { pointerId, pointerType, timeStamp };
    event.currentTarget.setPointerCapture?.(pointerId);
    preventFling(event);
    handlers.onPress(readInput(event, viewBox));
  }

  /** A finger that lands too late for a gesture must not move the board under the stroke. */
  function handleTouchStart(event: TouchEvent) {
    if (press.current && event.touches.length > 1) event.stopPropagation();
  }

  function handlePointerMove(event: PointerEvent) {
    if (event.pointerId === press.current?.pointerId) handlers.onDrag(readInput(event, viewBox));
    else if (!press.current && event.pointerType !== 'touch') handlers.onHover?.(readInput(event, viewBox));
  }

  function handlePointerEnd(event: PointerEvent) {
    if (event.pointerId !== press.current?.pointerId) return;
    press.current = undefined;
    handlers.onRelease?.(readInput(event, viewBox));
  }

  function handleDoubleClick(event: MouseEvent) {
    if (lastPointerType.current === 'mouse') handlers.onMouseDoubleClick?.(readInput(event, viewBox));
  }

  return (
    <svg
      className={`DrawingEditorCanvasSvg ${className}`}
      role="img"
      aria-label="Drawing canvas"
      viewBox={getViewBox(viewBox) ?? undefined}
      onPointerDown={handlePointerDown}
      onTouchStartCapture={handleTouchStart}
      onPointerMove={handlePointerMove}
      onPointerUp={handlePointerEnd}
      onPointerCancel={handlePointerEnd}
      onPointerLeave={() => handlers.onHover?.()}
      onDoubleClick={handleDoubleClick}
    >
      {children}
    </svg>
  );
}
