import { sumBy } from 'es-toolkit';
import { BRACKET_WEIGHT, MAX_RECORD_WEIGHT } from '../elements/recordLimits.ts';
import type { DrawingPathRecord, DrawingPaths } from './drawingModel.ts';
import { getPathData } from './strokeOutline.ts';

/** The rest of the element takes some room, too: its caption, and what is known of a picture. */
const MAX_DRAWING_WEIGHT = 0.95 * MAX_RECORD_WEIGHT;

/** What the markup of a stroke holds beside its way. */
const MARKUP_LENGTH = 200;

const weights = new WeakMap<DrawingPathRecord, number>();

/** What the stroke takes of the room in its element, with its markup. */
function getPathWeight(path: DrawingPathRecord) {
  const weight =
    weights.get(path) ??
    JSON.stringify(path).length + BRACKET_WEIGHT * (path.points.length + 2) + getPathData(path).length + MARKUP_LENGTH;
  weights.set(path, weight);
  return weight;
}

/** More than a point ever takes, with its part of the markup. */
const MAX_POINT_WEIGHT = 200;

/** Of a drawing that is far from full, the points only need to be counted. */
function getWeight(paths: DrawingPaths) {
  const most = sumBy(paths, ({ points }) => (points.length + 5) * MAX_POINT_WEIGHT);
  return most < MAX_DRAWING_WEIGHT / 2 ? most : sumBy(paths, getPathWeight);
}

/** How long a stroke may become that is drawn next. */
export const getPointsLeft = (paths: DrawingPaths) => (MAX_DRAWING_WEIGHT - getWeight(paths)) / MAX_POINT_WEIGHT;

/** A pen reports about as many within two seconds. */
const MIN_POINTS = 500;

export function getFullness(paths: DrawingPaths): 'nearly full' | 'full' | undefined {
  if (getPointsLeft(paths) < MIN_POINTS) return 'full';
  return getWeight(paths) > 0.9 * MAX_DRAWING_WEIGHT ? 'nearly full' : undefined;
}

/** The strokes in their order, parted where the room of one element ends. */
export function splitByRoom(paths: DrawingPaths): DrawingPaths[] {
  const parts: DrawingPathRecord[][] = [[]];
  let weight = 0;
  for (const path of paths) {
    weight += getPathWeight(path);
    if (weight > MAX_DRAWING_WEIGHT) {
      parts.push([]);
      weight = getPathWeight(path);
    }
    parts.at(-1)?.push(path);
  }
  return parts;
}
