import { describe, expect, it } from 'vitest';
import { asRect } from '../maths/geometry/rect/rectPropertyUtils.ts';
import {
  convertAnnotationDataToSketchData,
  frameAnnotation,
  getAnnotationPaths,
} from './annotations/annotationContent.ts';
import { createDrawing } from './drawingContent.ts';
import { type DrawingPaths, readPaths } from './drawingModel.ts';
import { getPathsAlong, getPathsBoundingRect, getPathsInRect, groupPaths } from './pathGeometry.ts';
import { strokeThrough } from './testing/strokeBuilder.ts';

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
