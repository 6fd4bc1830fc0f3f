import { type ReactNode, useRef } from 'react';
import { keepToItself } from '../../../../utils/react/controlEvents.ts';
import { TOOL_MODES } from '../drawingEditorConstants.ts';
import { useDrawingEditorKeys } from '../useDrawingEditorKeys.ts';
import { useTabletGestures } from '../useTabletGestures.ts';
import type { CanvasModeProps } from './CanvasSurface.tsx';
import { DrawMode } from './DrawMode.tsx';
import { EraseMode } from './EraseMode.tsx';
import { SelectMode } from './SelectMode.tsx';
import './DrawingEditorCanvas.scss';

const MODE_VIEWS = { [TOOL_MODES.DRAW]: DrawMode, [TOOL_MODES.ERASE]: EraseMode, [TOOL_MODES.SELECT]: SelectMode };

/** Covers the nearest positioned parent, which must have the proportions of the view box. */
export function DrawingEditorCanvas({ children, ...props }: CanvasModeProps & { children?: ReactNode }) {
  const { editor } = props;
  const rootRef = useRef<HTMLDivElement>(null);
  const ModeView = MODE_VIEWS[editor.toolMode];
  useDrawingEditorKeys(editor, rootRef);
  const events = { onTouchStart: useTabletGestures(editor), onContextMenu: keepToItself };

  return (
    <div ref={rootRef} className="DrawingEditorCanvas" {...events}>
      <ModeView {...props} />
      {children}
    </div>
  );
}
