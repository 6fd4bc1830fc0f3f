import { type TouchEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { PENCIL_DOUBLE_TAP } from '#client/hybridApp/hybridAppConstants.ts';
import { TOOL_MODES, type ToolMode } from './drawingEditorConstants.ts';
import type { DrawingEditor } from './useDrawingEditor.ts';

const DOUBLE_TAP_TIME = 600;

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

/** A double tap of two fingers undoes, and one of three redoes. Answers the canvas's handler for a landing finger. */
export function useTabletGestures(editor: DrawingEditor) {
  const [readTap] = useState(createFingerTapReader);
  usePencilDoubleTap(editor);

  return ({ touches, timeStamp }: TouchEvent) => {
    const command = readTap(touches.length, timeStamp);
    if (command) editor.store[command]();
  };
}
