import { expect, it } from 'vitest';
import { getPaddingForAspectRatio } from '../../components/images/aspectRatioUtils.ts';

it.each([
  [300, 0, 75],
  [300, 2, 74],
  [310, 0, 80],
  [290, 0, 75],
  [4, 2, 4],
])('crops a picture of 400 by %i, inset %i, to %i percent', (height, cropInset, expected) => {
  const crop = { cropToGrid: true, widthPx: 200, gridSize: 10, cropInset, roundSaved: false };
  const padding = getPaddingForAspectRatio({ savedSize: { width: 400, height }, ...crop });
  expect(Number.parseFloat(padding ?? '')).toBeCloseTo(expected);
});

it('gives no padding for a size without height', () => {
  expect(getPaddingForAspectRatio({ savedSize: { width: 400, height: 0 } })).toBeUndefined();
});
