import { useState } from 'react';
import { useLocalStorage } from '../../../utils/services/localStorage/localStorageHooks.ts';
import { STROKE_SIZES, TOOL_MODES, type ToolMode } from './drawingEditorConstants.ts';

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
  const [strokeSize, setStrokeSize] = useLocalStorage('quorvine.drawing.stroke-size', STROKE_SIZES.MEDIUM, parseSize);
  const [strokeColor, setStrokeColor] = useLocalStorage('quorvine.drawing.color', null, parseColor);
  const [previousColor, setPreviousColor] = useLocalStorage('quorvine.drawing.previous-color', null, parseColor);

  return {
    ...{ toolMode, openPopup, strokeSize, strokeColor, previousColor },
    ...{ setToolMode, setOpenPopup, setStrokeSize, setStrokeColor, setPreviousColor },
  };
}
