import { useRef, useState } from 'react';
import type { DrawingPathRecord, FreehandPoint } from '#common/drawings/drawingModel.ts';
import { getPathsAlong, getPathsAtPoint } from '#common/drawings/pathGeometry.ts';
import { type CanvasModeProps, DrawingEditorCanvasSvg, type PointerInput } from './DrawingEditorCanvasSvg.tsx';
import { DrawingPathList, PathHalo } from './DrawingPath.tsx';

/** Takes whole strokes away. One sweep is one undo step. */
export function DrawingEditorCanvasEraseMode(props: CanvasModeProps) {
  const { store, paths, pen } = props.editor;
  const lastPoint = useRef<FreehandPoint>(undefined);
  const hasErased = useRef(false);
  const [hoveredId, setHoveredId] = useState<string>();
  const hovered = paths.find(({ id }) => id === hoveredId);

  const findTop = ({ point, reach }: PointerInput) => getPathsAtPoint(paths, point, reach).slice(-1);

  function erase(met: Iterable<DrawingPathRecord>) {
    const ids = new Set(Array.from(met, ({ id }) => id));
    if (ids.size === 0) return;
    store.removePaths(ids, hasErased.current);
    hasErased.current = true;
  }

  function handlePress(input: PointerInput) {
    hasErased.current = false;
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
