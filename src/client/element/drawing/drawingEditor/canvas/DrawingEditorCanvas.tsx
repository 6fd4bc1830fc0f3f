import { type ReactNode, useRef } from 'react';
import { keepToItself } from '#client/utils/react/controlEvents.ts';
import { TOOL_MODES } from '../drawingEditorConstants.ts';
import { useDrawingEditorKeyboardEventHandler } from '../useDrawingEditorKeyboardEventHandler.ts';
import { useTabletGestures } from '../useTabletGestures.ts';
import { DrawingEditorCanvasDrawMode } from './DrawingEditorCanvasDrawMode.tsx';
import { DrawingEditorCanvasEraseMode } from './DrawingEditorCanvasEraseMode.tsx';
import { DrawingEditorCanvasSelectMode } from './DrawingEditorCanvasSelectMode.tsx';
import type { CanvasModeProps } from './DrawingEditorCanvasSvg.tsx';
import './DrawingEditorCanvas.scss';

const MODE_VIEWS = {
  [TOOL_MODES.DRAW]: DrawingEditorCanvasDrawMode,
  [TOOL_MODES.ERASE]: DrawingEditorCanvasEraseMode,
  [TOOL_MODES.SELECT]: DrawingEditorCanvasSelectMode,
};

/** The canvas covers the nearest positioned parent, which must have the proportions of the view box. */
export function DrawingEditorCanvas({ children, ...props }: CanvasModeProps & { children?: ReactNode }) {
  const { editor } = props;
  const rootRef = useRef<HTMLDivElement>(null);
  const ModeView = MODE_VIEWS[editor.toolMode];
  useDrawingEditorKeyboardEventHandler(editor, rootRef);
  const events = { ...useTabletGestures(editor), onContextMenu: keepToItself };

  return (
    <div ref={rootRef} className="DrawingEditorCanvas" {...events}>
      <ModeView {...props} />
      {children}
    </div>
  );
}
