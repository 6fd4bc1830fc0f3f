import { GROUP_MARGIN, getPathBoundingRect } from '#common/drawings/pathGeometry.ts';
import { getPathStroke } from '#common/drawings/strokeOutline.ts';
import { addPadding } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { DEBUG_TOOLS } from '../../../../debug/debugConstants.ts';
import { debugToolProperties } from '../../../../debug/debugStateSelector.ts';
import { useAppSelector } from '../../../../store/storeHooks.ts';
import { getViewBox } from '../../../../utils/svgUtils.ts';
import type { CanvasModeProps } from './CanvasSurface.tsx';

const Dots = ({ points, color }: { points: readonly (readonly number[])[]; color: string }) => (
  <path d={points.map(([x, y]) => `M${x} ${y}h0`).join('')} stroke={color} strokeWidth={3} strokeLinecap="round" />
);

/** For tuning strokes: what the debug toolbar's drawing tool switches on. */
export function DrawingEditorDebugger({
  editor: { paths },
  viewBox,
  gridSize,
}: CanvasModeProps & { gridSize: number }) {
  const switches = useAppSelector(debugToolProperties(DEBUG_TOOLS.DRAWING));
  const { showPathBoundingBox: showBoxes, showPathPoints: showPoints, showStrokePoints: showOutlines } = switches ?? {};
  if (!showBoxes && !showPoints && !showOutlines) return null;
  const margin = GROUP_MARGIN * gridSize;

  return (
    <svg className="DrawingEditorDebugger" viewBox={getViewBox(viewBox) ?? undefined} pointerEvents="none" aria-hidden>
      {showBoxes &&
        paths.map((path) => {
          const { x, y, width, height } = addPadding(margin, margin, getPathBoundingRect(path));
          return <rect key={path.id} {...{ x, y, width, height }} fill="none" stroke="limegreen" />;
        })}
      {showPoints && <Dots points={paths.flatMap((path) => path.points)} color="red" />}
      {showOutlines && <Dots points={paths.flatMap((path) => getPathStroke(path))} color="dodgerblue" />}
    </svg>
  );
}
