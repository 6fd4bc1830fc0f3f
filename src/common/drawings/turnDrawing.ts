import { getTurnedSize } from '../images/imageRotation.ts';
import { getDrawingFallbackColor } from './drawingColors.ts';
import { createDrawing } from './drawingContent.ts';
import { type Drawing, type FreehandPoint, readPaths } from './drawingModel.ts';
import { roundFreehandPoint } from './pathGeometry.ts';

/** Turns the drawing on a picture along with it, by quarters: every stroke stays on its spot. */
export function turnDrawing(drawing: Drawing, degrees: number): Drawing {
  if (degrees % 360 === 0) return drawing;

  const frame = getTurnedSize(drawing, degrees);
  const [cos, sin] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)];
  function turnPoint([x, y, pressure]: FreehandPoint) {
    const [dx, dy] = [x - drawing.width / 2, y - drawing.height / 2];
    return roundFreehandPoint([
      frame.width / 2 + dx * cos - dy * sin,
      frame.height / 2 + dx * sin + dy * cos,
      pressure,
    ]);
  }

  const paths = readPaths(drawing.paths).map((path) => ({ ...path, points: path.points.map(turnPoint) }));
  return createDrawing(paths, frame, getDrawingFallbackColor) ?? { ...drawing, ...frame };
}
