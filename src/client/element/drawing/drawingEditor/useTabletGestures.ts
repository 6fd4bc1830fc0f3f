import { type PointerEvent, type TouchEvent, useEffect, useEffectEvent, useRef } from 'react';
import { PENCIL_DOUBLE_TAP } from '#client/hybridApp/hybridAppConstants.ts';
import { getClientPoint } from '#client/utils/dom/domEventUtil.ts';
import { DOM_POINTER_TYPES } from '#client/utils/domConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getDistance } from '#common/maths/geometry/point.ts';
import { TOOL_MODES, type ToolMode } from './drawingEditorConstants.ts';
import type { DrawingEditor } from './useDrawingEditor.ts';

const DOUBLE_TAP_TIME = 600;
/** Fingers that travel further than this, in pixels, move or zoom the board. */
const TAP_TRAVEL = 10;

/** The reader is told how many fingers are down whenever one lands, and answers what a double tap of them asks for. */
export function createFingerTapReader() {
  let last = { count: 0, time: 0 };

  return (count: number, time: number) => {
    const isRecent = time - last.time <= DOUBLE_TAP_TIME;
    // The fingers of the second tap land one after the other.
    if (count < 2 || (isRecent && count < last.count)) return undefined;

    const isSecondTap = isRecent && count === last.count;
    last = { count: isSecondTap ? 0 : count, time };
    if (!isSecondTap) return undefined;
    return count === 2 ? 'undoPath' : 'redoPath';
  };
}

function usePencilDoubleTap({ toolMode, setToolMode, setOpenPopup }: DrawingEditor) {
  const previousMode = useRef<ToolMode>(undefined);
  useEffect(
    () => () => {
      previousMode.current = toolMode;
    },
    [toolMode],
  );

  const handleDoubleTap = useEffectEvent((preferredAction: unknown) => {
    if (preferredAction === 'ignore') return;
    if (preferredAction === 'showColorPalette') setOpenPopup('color');
    else if (preferredAction === 'showInkAttributes') setOpenPopup('stroke');
    else if (preferredAction === 'switchPrevious' && previousMode.current) setToolMode(previousMode.current);
    else setToolMode(toolMode === TOOL_MODES.DRAW ? TOOL_MODES.ERASE : TOOL_MODES.DRAW);
  });

  useEffect(() => {
    const listener = (event: Event) => handleDoubleTap((event as CustomEvent).detail);
    document.addEventListener(PENCIL_DOUBLE_TAP, listener);
    return () => document.removeEventListener(PENCIL_DOUBLE_TAP, listener);
  }, []);
}

/** A double tap of two fingers undoes, and one of three redoes. Answers the canvas's handlers. */
export function useTabletGestures(editor: DrawingEditor) {
  const readTap = useRef(createFingerTapReader());
  const landings = useRef(new Map<number, Point>());
  usePencilDoubleTap(editor);

  function forgetTap() {
    readTap.current = createFingerTapReader();
  }

  /** The hand that holds the pen lands between the strokes, often with two points of its edge. */
  function handlePen({ pointerType }: PointerEvent) {
    if (pointerType === DOM_POINTER_TYPES.PEN) forgetTap();
  }

  return {
    onPointerDownCapture: handlePen,
    onPointerUpCapture: handlePen,
    onTouchStart({ touches, timeStamp }: TouchEvent) {
      landings.current = new Map(Array.from(touches, (touch) => [touch.identifier, getClientPoint(touch)]));
      const command = readTap.current(touches.length, timeStamp);
      if (command) editor.store[command]();
    },
    onTouchMove({ touches }: TouchEvent) {
      for (const touch of Array.from(touches)) {
        const start = landings.current.get(touch.identifier);
        if (start && getDistance(start, getClientPoint(touch)) > TAP_TRAVEL) forgetTap();
      }
    },
  };
}
