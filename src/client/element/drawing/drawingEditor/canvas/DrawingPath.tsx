import { memo } from 'react';
import { DEBUG_TOOLS } from '#client/debug/debugConstants.ts';
import { debugToolProperties } from '#client/debug/debugStateSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getDrawingColor } from '#common/drawings/drawingColors.ts';
import type { DrawingPathRecord, DrawingPaths } from '#common/drawings/drawingModel.ts';
import { getPathData, isCentreLine } from '#common/drawings/strokeOutline.ts';

type DrawingPathProps = { path: DrawingPathRecord; className?: string; isUnfinished?: boolean };

export const DrawingPath = memo(function DrawingPath({ path, className, isUnfinished }: DrawingPathProps) {
  const color = getDrawingColor(path.color);
  const isLine = isCentreLine(path);
  const paint = isLine
    ? ({ stroke: color, strokeWidth: path.size, strokeLinecap: 'round', fill: 'none' } as const)
    : { fill: color, color };

  return (
    <path
      className={classNames('DrawingPath', className, { 'stroke-only': isLine })}
      d={getPathData(path, !isUnfinished)}
      {...paint}
    />
  );
});

function getTuningTime(state: RootState) {
  const switches = debugToolProperties(DEBUG_TOOLS.DRAWING)(state);
  return switches?.updateAllStrokes && switches.lastUpdateTimestamp;
}

export const DrawingPathList = memo(function DrawingPathList({ paths }: { paths: DrawingPaths }) {
  // While strokes are tuned with the debug toolbar, each change draws them all anew.
  const tuningTime = useAppSelector(getTuningTime);
  return paths.map((path) => <DrawingPath key={`${path.id} ${tuningTime}`} path={path} />);
});

/** The width in pixels, before the board's zoom. */
const HALO_WIDTH = 3;

/** A rim around a stroke; it is drawn before the stroke, and so lies under it. */
export const PathHalo = memo(function PathHalo({
  path,
  className,
  canvasScale,
}: {
  path: DrawingPathRecord;
  className?: string;
  canvasScale: number;
}) {
  const strokeWidth = (isCentreLine(path) ? path.size : 0) + (2 * HALO_WIDTH) / canvasScale;
  return <path className={classNames('PathHalo outline', className)} d={getPathData(path)} strokeWidth={strokeWidth} />;
});
