import { useRef, useState } from 'react';
import type { DrawingPathRecord, DrawingPaths, FreehandPoint } from '#common/drawings/drawingModel.ts';
import { getPathsAlong, getPathsAtPoint } from '#common/drawings/pathGeometry.ts';
import { type CanvasModeProps, DrawingEditorCanvasSvg, type PointerInput } from './DrawingEditorCanvasSvg.tsx';
import { DrawingPathList, PathHalo } from './DrawingPath.tsx';

/** Takes whole strokes away. One sweep is one undo step. */
export function DrawingEditorCanvasEraseMode(props: CanvasModeProps) {
  const { store, paths, pen } = props.editor;
  const lastPoint = useRef<FreehandPoint>(undefined);
  /** What this sweep has left. After an undo meanwhile, the next strokes are a step of their own. */
  const leftPaths = useRef<DrawingPaths>(undefined);
  const [hoveredId, setHoveredId] = useState<string>();
  const hovered = paths.find(({ id }) => id === hoveredId);

  const findTop = ({ point, reach }: PointerInput) => getPathsAtPoint(paths, point, reach).slice(-1);

  function erase(met: Iterable<DrawingPathRecord>) {
    const ids = new Set(Array.from(met, ({ id }) => id));
    if (ids.size === 0) return;
    store.removePaths(ids, store.getPaths() === leftPaths.current);
    leftPaths.current = store.getPaths();
  }

  function handlePress(input: PointerInput) {
    leftPaths.current = undefined;
    erase(findTop(input));
    lastPoint.current = input.point;
    setHoveredId(undefined);
  }

  function handleDrag({ point, reach }: PointerInput) {
    erase(getPathsAlong(store.getPaths(), lastPoint.current ?? point, point, reach));
    lastPoint.current = point;
  }

  return (
    <DrawingEditorCanvasSvg
      {...props}
      className="DrawingEditorCanvasEraseMode"
      onPress={handlePress}
      onDrag={handleDrag}
      onHover={(input) => setHoveredId(input && findTop(input)[0]?.id)}
    >
      {hovered && <PathHalo className="deletable-hovered" path={hovered} canvasScale={pen.canvasScale} />}
      <DrawingPathList paths={paths} />
    </DrawingEditorCanvasSvg>
  );
}
