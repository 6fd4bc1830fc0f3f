import { getDrawingFallbackColor } from '#common/drawings/drawingColors.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import { type FreehandPoint, getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import { roundFreehandPoint } from '#common/drawings/pathGeometry.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getTurnedSize } from '../modal/cropGeometry.ts';
import { getImageDrawingFrame } from './imageDrawingFrame.ts';

/** The content changes that turn an image's drawing along with its picture. */
export function getTurnedDrawingChanges(element: MaybeElement, rotate: number) {
  const drawing = getDrawing(element);
  const placement = getImageDrawingFrame(element);
  if (!drawing || !placement || placement.rotate === rotate) return {};

  const degrees = rotate - placement.rotate;
  const [from, to] = [placement.frame, getTurnedSize(placement.frame, degrees)];
  const [cos, sin] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)];

  function turnPoint([x, y, pressure]: FreehandPoint) {
    const [dx, dy] = [x - from.width / 2, y - from.height / 2];
    return roundFreehandPoint([to.width / 2 + dx * cos - dy * sin, to.height / 2 + dx * sin + dy * cos, pressure]);
  }

  const paths = readPaths(drawing.paths).map((path) => ({ ...path, points: path.points.map(turnPoint) }));
  return { drawing: createDrawing(paths, to, getDrawingFallbackColor) };
}
