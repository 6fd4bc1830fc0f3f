import { useState } from 'react';
import { useLocalStorage } from '#client/utils/services/localStorage/localStorageHooks.ts';
import { STROKE_SIZES, TOOL_MODES, type ToolMode } from './drawingEditorConstants.ts';
import { DRAWING_COLOR_KEY, DRAWING_PREVIOUS_COLOR_KEY, DRAWING_STROKE_SIZE_KEY } from './drawingLocalStorageUtils.ts';

function parseSize(text: string) {
  const size = Number.parseInt(text, 10);
  return size > 0 ? size : STROKE_SIZES.MEDIUM;
}

function parseColor(text: string) {
  const color: unknown = JSON.parse(text);
  return typeof color === 'string' ? color : null;
}

/** The size and the colours outlast the editor; it always opens with the pen. */
export function useDrawingEditorToolbarState() {
  const [toolMode, setToolMode] = useState<ToolMode>(TOOL_MODES.DRAW);
  const [openPopup, setOpenPopup] = useState<'color' | 'stroke'>();
  const [strokeSize, setStrokeSize] = useLocalStorage(DRAWING_STROKE_SIZE_KEY, STROKE_SIZES.MEDIUM, parseSize);
  const [strokeColor, setStrokeColor] = useLocalStorage(DRAWING_COLOR_KEY, null, parseColor);
  const [previousStrokeColor, setPreviousStrokeColor] = useLocalStorage(DRAWING_PREVIOUS_COLOR_KEY, null, parseColor);

  return {
    ...{ toolMode, openPopup, strokeSize, strokeColor, previousStrokeColor },
    ...{ setToolMode, setOpenPopup, setStrokeSize, setStrokeColor, setPreviousStrokeColor },
  };
}
