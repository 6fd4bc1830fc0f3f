import { useRef, useState } from 'react';
import type { FreehandPoint } from '#common/drawings/drawingModel.ts';
import { getPathsAlong, getPathsAtPoint } from '#common/drawings/pathGeometry.ts';
import { type CanvasModeProps, DrawingEditorCanvasSvg, type PointerInput } from './DrawingEditorCanvasSvg.tsx';
import { DrawingPathList, PathHalo } from './DrawingPath.tsx';

/** Takes whole strokes away, each as an undo step of its own. */
export function DrawingEditorCanvasEraseMode(props: CanvasModeProps) {
  const { store, paths, pen } = props.editor;
  const lastPoint = useRef<FreehandPoint>(undefined);
  const [hoveredId, setHoveredId] = useState<string>();
  const hovered = paths.find(({ id }) => id === hoveredId);

  const findTopId = ({ point, reach }: PointerInput) => getPathsAtPoint(paths, point, reach).at(-1)?.id;

  function handlePress(input: PointerInput) {
    const id = findTopId(input);
    if (id) store.removePaths(new Set([id]));
    lastPoint.current = input.point;
    setHoveredId(undefined);
  }

  function handleDrag({ point, reach }: PointerInput) {
    const met = getPathsAlong(store.getPaths(), lastPoint.current ?? point, point, reach);
    for (const { id } of met) store.removePaths(new Set([id]));
    lastPoint.current = point;
  }

  return (
    <DrawingEditorCanvasSvg
      {...props}
      className="DrawingEditorCanvasEraseMode"
      onPress={handlePress}
      onDrag={handleDrag}
      onHover={(input) => setHoveredId(input && findTopId(input))}
    >
      {hovered && <PathHalo className="deletable-hovered" path={hovered} canvasScale={pen.canvasScale} />}
      <DrawingPathList paths={paths} />
    </DrawingEditorCanvasSvg>
  );
}
