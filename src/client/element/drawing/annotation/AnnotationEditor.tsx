import { useEffect, useMemo, useState } from 'react';
import { getCanvasSizePojo } from '#client/canvas/store/canvasSizeSelector.ts';
import { whileOthersAreHere } from '#client/remoteActivity/liveCollaboration/loadableLiveViews.tsx';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import { getGridSize, globalGridSizeSelector } from '#client/utils/grid/gridSizeSelector.ts';
import { useBodyClass } from '#client/utils/react/useBodyClass.ts';
import { getAnnotationPaths } from '#common/drawings/annotations/annotationContent.ts';
import { getSelectedElementsCount } from '../../selection/selectedElementsSelector.ts';
import { getCurrentBoardCanvasOrigin } from '../../selectors/currentBoardSelector.ts';
import { DrawingEditorCanvas } from '../drawingEditor/canvas/DrawingEditorCanvas.tsx';
import { DrawingEditorDebugger } from '../drawingEditor/canvas/DrawingEditorDebugger.tsx';
import { useDrawingEditor } from '../drawingEditor/useDrawingEditor.ts';
import { AnnotationEditorToolbar } from './AnnotationEditorToolbar.tsx';
import { endAnnotationMode } from './annotationActions.ts';
import { editedAnnotationElementSelector, saveAnnotationPaths } from './annotationEditActions.ts';
import { HiddenAnnotation } from './HiddenAnnotation.tsx';
import './AnnotationEditor.scss';

const LiveDrawingCollaborationManager = whileOthersAreHere(
  lazyView(() => import('../liveDrawing/LiveDrawingCollaborationManager.ts'), 'LiveDrawingCollaborationManager'),
);

/** How far, in grid units, the surface reaches beyond the document: a board that is zoomed far out shows much more. */
const OVERHANG = 3000;

/** The editor's box in the canvas document, and the part of the board's plane under it. */
function useSurface(editorGridSize: number) {
  const gridSize = useAppSelector(globalGridSizeSelector);
  const origin = useAppSelector(getCurrentBoardCanvasOrigin);
  const size = useAppSelector(getCanvasSizePojo);
  const [width, height] = [size.width / gridSize + 2 * OVERHANG, size.height / gridSize + 2 * OVERHANG];

  return {
    style: {
      top: -OVERHANG * gridSize,
      left: -OVERHANG * gridSize,
      width: width * gridSize,
      height: height * gridSize,
    },
    viewBox: {
      x: (origin.x - OVERHANG) * editorGridSize,
      y: (origin.y - OVERHANG) * editorGridSize,
      width: width * editorGridSize,
      height: height * editorGridSize,
    },
  };
}

/** The editor stands in the canvas document, so the board scrolls and zooms as ever while it is drawn on. */
export function AnnotationEditor({ boardId, elementId }: { boardId: string; elementId?: string }) {
  const { dispatch, getState } = useAppStore();
  // The strokes keep the unit that they began with, though the grid follows the window's width.
  const [gridSize] = useState(() => getGridSize(getState()));
  const { style, viewBox } = useSurface(gridSize);
  const target = { boardId, elementId, gridSize };
  const edited = useAppSelector((state) => editedAnnotationElementSelector(state, target));
  useBodyClass('annotation-mode');

  // The selection that a tool or a search makes meanwhile ends the editor, under which it would lie out of reach.
  const hasSelection = useAppSelector((state) => getSelectedElementsCount(state) > 0);
  useEffect(() => {
    if (hasSelection) dispatch(endAnnotationMode());
  }, [hasSelection, dispatch]);

  const storedPaths = useMemo(() => getAnnotationPaths(edited, gridSize), [edited, gridSize]);
  const editor = useDrawingEditor({
    canvasScale: 1,
    storedPaths,
    target: { elementId, gridSize },
    onSave(paths, touchedStrokeIds) {
      dispatch(saveAnnotationPaths(paths, target, touchedStrokeIds));
      // The mode ends even when a leaving of the page is called off: a second save would make the annotations twice.
      dispatch(endAnnotationMode());
    },
    onClose: () => dispatch(endAnnotationMode()),
  });

  return (
    <div className="AnnotationEditor" style={style}>
      <DrawingEditorCanvas {...{ editor, viewBox }}>
        <DrawingEditorDebugger {...{ editor, viewBox, gridSize }} />
      </DrawingEditorCanvas>
      {elementId && <HiddenAnnotation elementId={elementId} />}
      <LiveDrawingCollaborationManager
        store={editor.store}
        toolMode={editor.toolMode}
        editedDrawingId={elementId ?? null}
        gridSize={gridSize}
      />
      <AnnotationEditorToolbar editor={editor} />
    </div>
  );
}
