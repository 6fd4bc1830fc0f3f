import { range } from 'es-toolkit';
import { describe, expect, it } from 'vitest';
import { asRect } from '../maths/geometry/rect/rectPropertyUtils.ts';
import {
  convertAnnotationDataToSketchData,
  frameAnnotation,
  getAnnotationPaths,
} from './annotations/annotationContent.ts';
import { createDrawing } from './drawingContent.ts';
import { type DrawingPathRecord, type DrawingPaths, readPaths } from './drawingModel.ts';
import { getFullness, splitByRoom } from './drawingRoom.ts';
import { leaveOutPoints } from './leaveOutPoints.ts';
import { flattenLine, toLine } from './lineCurve.ts';
import { getPathsAlong, getPathsBoundingRect, getPathsInRect, groupPaths } from './pathGeometry.ts';
import { strokeThrough, writeStroke } from './testing/strokeBuilder.ts';

const FRAME = { width: 100, height: 50 };
const toIds = (paths: Iterable<DrawingPaths[number]>) => [...paths].map(({ id }) => id);

describe('stored markup', () => {
  it('runs through a line of even width, and around any other stroke', () => {
    const line = { ...strokeThrough('a', [10, 5], [10, 40]), size: 2.25, color: 'RED' };
    const svg = createDrawing([line, { ...line, id: 'b', thinning: undefined }], FRAME)?.svg;

    expect(svg).toContain(
      'viewBox="0 0 100 50"><path class="stroke-only" stroke="#ff5757" stroke-width="2.3" fill="none" stroke-linecap="round" d="M10 5L10 40"></path>',
    );
    expect(svg).toMatch(/<path fill="#ff5757" d="M[-\d. QL]+Z"><\/path><\/svg>$/);
  });

  it.each([null, 'NONE', 'constructor', '#fff" onload="x'])('names no colour for %j', (color) => {
    expect(createDrawing([{ ...strokeThrough('a', [1, 1]), color }], FRAME)?.svg).toContain(
      '"stroke-only" stroke-width',
    );
  });

  it('is absent when nothing is painted', () => {
    expect(createDrawing([strokeThrough('a')], FRAME)).toBeNull();
  });
});

it('reads only sound strokes from what others have stored', () => {
  const sound = strokeThrough('a', [1, 2]);
  expect(readPaths([null, { id: 'b' }, { ...sound, points: [[1, 'x', 0]] }, sound])).toEqual([sound]);
});

describe('the points of a finished stroke', () => {
  const wave = (x: number) => Math.sin(x / 9) * 20;
  const path = (...points: [number, number][]) => ({ ...strokeThrough('a', ...points), size: 4 });
  /** The greatest way from a place on one drawn line to the other line. */
  function getDistance(from: DrawingPathRecord, to: DrawingPathRecord) {
    const [places, line] = [from, to].map(({ points }) => flattenLine(toLine(points), 8));
    const ways = Array.from(places.x, (x, at) => {
      const distances = Array.from(line.x.subarray(1), (endX, index) => {
        const [startX, startY] = [line.x[index], line.y[index]];
        const [dx, dy] = [endX - startX, line.y[index + 1] - startY];
        const part = ((x - startX) * dx + (places.y[at] - startY) * dy) / (dx ** 2 + dy ** 2 || 1);
        const near = Math.min(1, Math.max(0, part));
        return Math.hypot(startX + near * dx - x, startY + near * dy - places.y[at]);
      });
      return Math.min(...distances);
    });
    return Math.max(...ways);
  }

  it.each([
    ['of handwriting', writeStroke('a', 500, 300), 8],
    ['of a wave', path(...range(300).map((x): [number, number] => [x, wave(x)])), 8],
    ['of a straight line', path(...range(300).map((x): [number, number] => [x, x / 2])), 30],
    ['of a sharp corner', path(...range(200).map((x): [number, number] => [x, Math.abs(x - 100)])), 5],
    ['of a way there and back', path(...range(200).map((x): [number, number] => [Math.abs(x - 100), 0])), 5],
  ])('%s are fewer, and the line stays where it is', (_name, stroke, factor) => {
    const fewer = leaveOutPoints(stroke, 3);
    expect(fewer.points.length).toBeLessThan(stroke.points.length / factor);
    const getFault = (line: DrawingPathRecord) => Math.max(getDistance(stroke, line), getDistance(line, stroke));
    expect(getFault(fewer)).toBeLessThan(0.52);
    expect(getFault(leaveOutPoints(stroke, 1))).toBeLessThan(0.2);
  });

  it.each([
    ['ink, whose width goes by them', { ...writeStroke('a', 0, 0), thinning: undefined }],
    ['a line that turns at each of them', path(...range(50).map((x): [number, number] => [9 * x, (x % 2) * 9]))],
    ['a dot', path(...range(9).map((): [number, number] => [1, 1]))],
  ])('all stay in %s', (_name, stroke) => {
    expect(leaveOutPoints(stroke)).toBe(stroke);
  });
});

it('tells when a drawing is nearly full, and parts strokes that are too many for one', () => {
  const points = Array(1000).fill([1000.5, 1000.5, 0]);
  const paths = range(200).map((id) => ({ ...strokeThrough(`${id}`), points }));
  const [first, second, ...others] = splitByRoom(paths);
  expect([...first, ...second, ...others.flat()]).toEqual(paths);
  expect([second.length > 0, others]).toEqual([true, []]);
  expect([0.5, 0.95, 1].map((share) => getFullness(first.slice(0, share * first.length)))).toEqual([
    ...[undefined, 'nearly full', 'full'],
  ]);
});

describe('annotations', () => {
  it('are framed by the grid, and give their strokes back in place at any grid size', () => {
    const stroke = strokeThrough('a', [-27.5, 3], [7, 8]);
    const framed = frameAnnotation([stroke], 10);
    expect(framed).toMatchObject({
      position: { x: -3, y: 0 },
      content: { width: 4.2, drawing: { width: 40, height: 10 } },
    });

    const element = {
      content: framed?.content,
      location: { parentId: 'b', section: 'CANVAS' as const, position: { x: -3, y: 0 } },
    };
    expect(getAnnotationPaths(element, 10)).toEqual([stroke]);
    expect(getAnnotationPaths(element, 8)[0].points[0]).toEqual([-22, 2.4, 0]);
  });

  it('take in the strokes that are near each other by way of a third', () => {
    const at = (id: string, x: number) => strokeThrough(id, [x, 0], [x, 10]);
    const groups = groupPaths([at('left', 0), at('far', 200), at('right', 70), at('between', 35)], 10);
    expect(groups.map(toIds)).toEqual([['left', 'right', 'between'], ['far']]);
  });

  it.each([
    [400, 100],
    [100, 400],
  ])('of %i by %i stand in the middle of the sketch they become', (width, height) => {
    const paths = [strokeThrough('a', [0, 0], [width, height])];
    const sketch = convertAnnotationDataToSketchData({ paths, svg: '', width, height });
    const ink = getPathsBoundingRect(sketch?.paths ?? []);

    expect(Math.abs(ink.left + ink.right - (sketch?.width ?? 0))).toBeLessThanOrEqual(1);
    expect(Math.abs(ink.top + ink.bottom - (sketch?.height ?? 0))).toBeLessThanOrEqual(1);
    expect(Math.min(ink.left, ink.top)).toBeGreaterThan(18);
  });
});

describe('finding strokes', () => {
  const corner = strokeThrough('corner', [0, 0], [100, 0], [100, 100]);

  it.each([
    ['across a long segment', { x: 40, y: -5 }, ['corner']],
    ['inside its box, but off its ink', { x: 40, y: 40 }, []],
  ])('with a marquee %s', (_name, place, ids) => {
    expect(toIds(getPathsInRect([corner], asRect({ ...place, width: 10, height: 10 })))).toEqual(ids);
  });

  it('where smoothing has put the ink, not where the pointer went', () => {
    const smoothed = { ...corner, thinning: 0.6, streamline: 1 };
    expect(toIds(getPathsInRect([smoothed], asRect({ x: 95, y: -5, width: 10, height: 10 })))).toEqual([]);
  });

  it('with an eraser that leaps over one', () => {
    expect(toIds(getPathsAlong([corner], [50, -200, 0], [50, 200, 0], 5))).toEqual(['corner']);
  });
});
