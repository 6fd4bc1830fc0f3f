import { clamp } from 'es-toolkit';
import type { DrawingPathRecord } from './drawingModel.ts';
import { flattenLine, type Line, toLine } from './lineCurve.ts';
import { isCentreLine } from './strokeOutline.ts';

/** How far the drawn line may move, in pixels. Between the places that are compared, it may be a little more. */
const TOLERANCE = 0.15;
/** The same in units of the drawing: its points are stored in tenths, and others may see it larger than its author. */
const [MIN_TOLERANCE, MAX_TOLERANCE] = [0.1, 0.45];

/** At first, one point stands for so many reports of the pen. A hand slows down where the line bends. */
const FIRST_REPORTS = 12;
/** So many rounds bring the points near the places where they are needed. The others only add what is missing. */
const SHARING_ROUNDS = 5;
const MAX_ROUNDS = 40;
/** How often the points of a round are moved to where their line fits better. */
const CORRECTIONS = 3;
/** So many pieces make the bend at a point. */
const STEPS = 8;

const roundTenth = (value: number) => Math.round(value * 10) / 10 + 0;

const getLengths = ({ x, y }: Line) =>
  Float64Array.from({ length: x.length - 1 }, (_, at) => Math.hypot(x[at + 1] - x[at], y[at + 1] - y[at]));

/** For each piece of the line, how many points it takes: about the same for each report around it. */
function getFirstShares(lengths: Float64Array) {
  const reach = 8;
  const ends = new Float64Array(lengths.length + 1);
  for (const [at, length] of lengths.entries()) ends[at + 1] = ends[at] + length;
  return lengths.map((length, at) => {
    const [from, to] = [Math.max(0, at - reach), Math.min(lengths.length, at + reach + 1)];
    return ((to - from) * length) / (ends[to] - ends[from] || 1) / (2 * FIRST_REPORTS);
  });
}

/** Puts points onto the line. `places` tells for each end of a piece how many points lie before it. */
function placePoints(line: Line, shares: Float64Array) {
  const end = shares.length;
  const sum = shares.reduce((total, share) => total + share, 0);
  const last = Math.max(2, Math.ceil(sum));
  const [x, y, places] = [new Float64Array(last + 1), new Float64Array(last + 1), new Float64Array(end + 1)];
  [x[0], y[0], x[last], y[last]] = [line.x[0], line.y[0], line.x[end], line.y[end]];
  let next = 1;
  for (let at = 0; at < end; at++) {
    const share = (shares[at] * last) / sum;
    places[at + 1] = places[at] + share;
    for (; next < last && places[at + 1] >= next; next++) {
      const part = (next - places[at]) / share;
      x[next] = line.x[at] + (line.x[at + 1] - line.x[at]) * part;
      y[next] = line.y[at] + (line.y[at + 1] - line.y[at]) * part;
    }
  }
  return { points: { x, y }, places };
}

/** Tells for each place of the line how far the line through the points passes it by. */
function compare(line: Line, points: Line, places: Float64Array, tell: (at: number, x: number, y: number) => void) {
  const drawn = flattenLine(points, STEPS);
  const end = drawn.x.length - 2;
  for (let at = 1; at < places.length - 1; at++) {
    const middle = Math.round((places[at] - 0.5) * STEPS);
    const last = Math.min(end, middle + STEPS / 2);
    let least = Infinity;
    let leastX = 0;
    let leastY = 0;
    for (let near = Math.max(0, middle - STEPS / 2); near <= last; near++) {
      const x = drawn.x[near] - line.x[at];
      const y = drawn.y[near] - line.y[at];
      const dx = drawn.x[near + 1] - drawn.x[near];
      const dy = drawn.y[near + 1] - drawn.y[near];
      const part = Math.min(1, Math.max(0, -(x * dx + y * dy) / (dx * dx + dy * dy || 1)));
      const offX = x + dx * part;
      const offY = y + dy * part;
      const distance = offX * offX + offY * offY;
      if (distance >= least) continue;
      least = distance;
      leastX = offX;
      leastY = offY;
    }
    tell(at, leastX, leastY);
  }
}

/** The neighbours of a point draw the line back a little. */
const EAGERNESS = 1.3;

/** Moves each point by what the line misses around it. */
function correct(line: Line, points: Line, places: Float64Array, lengths: Float64Array) {
  const count = points.x.length;
  const [x, y, weights] = [new Float64Array(count), new Float64Array(count), new Float64Array(count)];
  compare(line, points, places, (at, offX, offY) => {
    const before = Math.min(count - 2, Math.floor(places[at]));
    for (const index of [before, before + 1]) {
      const weight = lengths[at] * (1 - Math.abs(places[at] - index));
      x[index] += weight * offX;
      y[index] += weight * offY;
      weights[index] += weight;
    }
  });
  for (let index = 1; index < count - 1; index++) {
    points.x[index] -= (EAGERNESS * x[index]) / (weights[index] || 1);
    points.y[index] -= (EAGERNESS * y[index]) / (weights[index] || 1);
  }
}

/** Fewer points, through which the same line is drawn. Nothing if it takes about as many. */
function findFewerPoints(line: Line, maxCount: number, tolerance: number): Line | undefined {
  const lengths = getLengths(line);
  if (!lengths.some(Boolean)) return undefined;
  const shares = getFirstShares(lengths);
  for (let round = 0; round < MAX_ROUNDS; round++) {
    const { points, places } = placePoints(line, shares);
    const last = points.x.length - 1;
    if (last >= maxCount) return undefined;
    for (let count = 0; count < CORRECTIONS; count++) correct(line, points, places, lengths);
    const rounded = { x: points.x.map(roundTenth), y: points.y.map(roundTenth) };

    const faults = new Float64Array(last);
    compare(line, rounded, places, (at, x, y) => {
      const index = Math.min(last - 1, Math.floor(places[at]));
      faults[index] = Math.max(faults[index], Math.sqrt(x * x + y * y) / tolerance);
    });
    const isSharing = round < SHARING_ROUNDS;
    if (!isSharing && faults.every((fault) => fault <= 1)) return rounded;

    const factors = faults.map((fault) => {
      if (isSharing) return clamp((fault / 0.8) ** 0.25, 0.7, 2);
      return fault > 1 ? Math.max(1.25, fault ** 0.25) : 1;
    });
    for (let at = 0; at < shares.length; at++) {
      const index = Math.min(last - 1, Math.floor(places[at]));
      const around = Math.max(factors[index - 1] ?? 0, factors[index + 1] ?? 0);
      shares[at] *= Math.max(factors[index], (factors[index] + around) / 2);
    }
  }
  return undefined;
}

/**
 * The same stroke with fewer points, if it is a line of even width. The width of any other goes by their distance.
 * `unitsPerPixel` tells at which zoom it was drawn.
 */
export function leaveOutPoints(path: DrawingPathRecord, unitsPerPixel = 1): DrawingPathRecord {
  if (!isCentreLine(path)) return path;
  const line = flattenLine(toLine(path.points), 2);
  const tolerance = clamp(TOLERANCE * unitsPerPixel, MIN_TOLERANCE, MAX_TOLERANCE);
  const fewer = findFewerPoints(line, 0.7 * path.points.length, tolerance);
  return fewer ? { ...path, points: Array.from(fewer.x, (x, index) => [x, fewer.y[index], 0]) } : path;
}
