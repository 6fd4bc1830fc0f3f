import { describe, expect, it } from 'vitest';
import { createInertiaScrollDetector } from './inertiaScrollDetector.ts';
import { getDesiredScaleFromScroll } from './zoomScaleUtils.ts';
import { decrementZoomScale, incrementZoomScale } from './zoomStepUtils.ts';
import { getTargetZoomToFitScale, getZoomToFitScale, zoomToFitBezierFunc } from './zoomToFitUtils.ts';
import { getZoomNextScaleOnTouch } from './zoomTouchUtils.ts';

describe('the wheel', () => {
  it.each([
    [1, -100, true, 1.25],
    [0.9, -100, true, 1],
    [1.1, 100, true, 1],
    [1, -100, false, 1],
    [1, 100, false, 1],
    [1, 300, true, 0.6],
    [3, -100, true, 3],
    [0.4, 100, true, 0.4],
  ])('takes %d by a delta of %d (pushed: %s) to %d', (scale, deltaY, isUserDriven, expected) => {
    expect(getDesiredScaleFromScroll({ deltaY, scale, currentScale: scale, isUserDriven, minScale: 0.6 })).toBe(
      expected,
    );
  });

  it.each([
    ['fading', [16, 14, 12, 10], 16, true],
    ['too few', [14, 12, 10], 16, false],
    ['accelerating', [10, 12, 14, 16], 16, false],
    ['pushed anew', [16, 14, 12, 40], 16, false],
    ['dropping', [40, 38, 36, 6], 16, false],
    ['turning', [16, 14, 3, -2], 16, false],
    ['far apart', [16, 14, 12, 10], 301, false],
  ])('tells momentum: %s', (_name, deltas, gap, expected) => {
    const detector = createInertiaScrollDetector();
    for (const [index, deltaY] of deltas.entries())
      detector.addWheelEvent({ timeStamp: index * gap, deltaX: 0, deltaY });
    expect(detector.isInertiaScroll()).toBe(expected);
  });
});

it('steps through the same scales up and down', () => {
  const walk = (step: typeof incrementZoomScale, start: number) => {
    let scale = start;
    return Array.from({ length: 9 }, () => {
      scale = step(scale, 0.1);
      return Number(scale.toFixed(4));
    });
  };
  expect(walk(decrementZoomScale, 3)).toEqual([2, 1.5, 1.2, 1, 0.3077, 0.1818, 0.129, 0.1, 0.1]);
  expect(walk(incrementZoomScale, 0.1)).toEqual([0.129, 0.1818, 0.3077, 1, 1.2, 1.5, 2, 3, 3]);
});

it.each([
  [0.8, 'IN', 200, 1],
  [2, 'OUT', 10, 1],
  [1, 'IN', 50, 1],
  [1, 'OUT', 10, 0.5],
  [1, 'IN', 150, 1.5],
] as const)('pinches from %d (%s) to a span of %d%%: %d', (startScale, direction, span, expected) => {
  expect(getZoomNextScaleOnTouch({ startSpan: 100, startScale, direction }, span, 0.5)).toBe(expected);
});

describe('zoom to fit', () => {
  it.each([
    [1, 2, 1.3],
    [1, 0.9, 0.8],
    [1, 0.05, 0.1],
    [0.505, 0.5, 1],
    [0.3, 0.5, 1],
    [2, 2, 1],
    [2, 0.5, 0.5],
  ])('goes from %d, with content that fits at %d, to %d', (current, ratio, expected) => {
    const fit = getZoomToFitScale({ width: 1000, height: 1 }, { width: 1000 * ratio, height: 800 });
    expect(getTargetZoomToFitScale(current, fit)).toBe(expected);
  });

  it('eases as the style sheets do', () => {
    expect([0.25, 0.5, 0.75].map((at) => zoomToFitBezierFunc(at).toFixed(4))).toEqual(['0.0872', '0.5169', '0.9313']);
  });
});
