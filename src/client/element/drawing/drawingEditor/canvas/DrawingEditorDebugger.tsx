import { DEBUG_TOOLS } from '#client/debug/debugConstants.ts';
import { debugToolProperties } from '#client/debug/debugStateSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getViewBox } from '#client/utils/svgUtils.ts';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import { GROUP_MARGIN, getPathBoundingRect } from '#common/drawings/pathGeometry.ts';
import { getPathStroke } from '#common/drawings/strokeOutline.ts';
import { addPadding } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import type { CanvasModeProps } from './DrawingEditorCanvasSvg.tsx';

type DotsProps = { className: string; points: readonly (readonly number[])[]; color: string };

const Dots = ({ className, points, color }: DotsProps) => (
  <path
    className={`${className} point`}
    d={points.map(([x, y]) => `M${x} ${y}h0`).join('')}
    stroke={color}
    strokeWidth={3}
    strokeLinecap="round"
  />
);

function DrawingEditorBoundingBoxDebugger({ paths, gridSize }: { paths: DrawingPaths; gridSize: number }) {
  const margin = GROUP_MARGIN * gridSize;
  const boxes = paths.map((path) => {
    const { x, y, width, height } = addPadding(margin, margin, getPathBoundingRect(path));
    return (
      <rect
        key={path.id}
        className="path-bounding-rect-container path-bounding-rect"
        {...{ x, y, width, height }}
        fill="none"
        stroke="limegreen"
      />
    );
  });
  return <g className="DrawingEditorBoundingBoxDebugger">{boxes}</g>;
}

const DrawingEditorPathPointsDebugger = ({ paths }: { paths: DrawingPaths }) => (
  <Dots className="DrawingEditorPathPointsDebugger" points={paths.flatMap((path) => path.points)} color="red" />
);

const DrawingEditorStrokePointsDebugger = ({ paths }: { paths: DrawingPaths }) => (
  <Dots
    className="DrawingEditorStrokePointsDebugger"
    points={paths.flatMap((path) => getPathStroke(path))}
    color="dodgerblue"
  />
);

type DrawingEditorDebuggerProps = CanvasModeProps & { gridSize: number };

/** Tools for tuning strokes, which the debug toolbar's drawing tool switches on. */
export function DrawingEditorDebugger({ editor: { paths }, viewBox, gridSize }: DrawingEditorDebuggerProps) {
  const switches = useAppSelector(debugToolProperties(DEBUG_TOOLS.DRAWING));
  const { showPathBoundingBox, showPathPoints, showStrokePoints } = switches ?? {};
  if (!showPathBoundingBox && !showPathPoints && !showStrokePoints) return null;

  return (
    <svg className="DrawingEditorDebugger" viewBox={getViewBox(viewBox) ?? undefined} pointerEvents="none" aria-hidden>
      {showPathBoundingBox && <DrawingEditorBoundingBoxDebugger {...{ paths, gridSize }} />}
      {showPathPoints && <DrawingEditorPathPointsDebugger paths={paths} />}
      {showStrokePoints && <DrawingEditorStrokePointsDebugger paths={paths} />}
    </svg>
  );
}
