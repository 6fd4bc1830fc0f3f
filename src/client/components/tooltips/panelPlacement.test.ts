/*
 * Checks the placement arithmetic on plain boxes, without a DOM, in a window of 500 by 500 pixels.
 * No insets are passed, so the default of 8 pixels applies at each edge.
 */
import { expect, it } from 'vitest';
import { getPanelPlacement, stepBeside } from './panelPlacement.ts';
import { TooltipPosition } from './tooltipConstants.ts';

// The first panel is centred at 200 + (20 - 100) / 2 = 160. In the second case the space below
// would need top 500 but is held at 442, a push of 58, so the side above wins with none. In the
// third, -40 is raised to the inset of 8.
it.each([
  ['centred below', { left: 200, top: 100 }, { left: 160, top: 130, side: 'bottom' }],
  ['above when there is no room below', { left: 200, top: 470 }, { left: 160, top: 410, side: 'top' }],
  ['clear of the edge', { left: 0, top: 100 }, { left: 8, top: 130, side: 'bottom' }],
])('places a panel %s', (_name, corner, expected) => {
  const target = { ...corner, width: 20, height: 20 };
  expect(getPanelPlacement(target, { width: 100, height: 50 }, { width: 500, height: 500 }, { distance: 10 })).toEqual(
    expected,
  );
});

// On the right the panel is pushed back from 460 to 392, on the left from -60 to 8. Both pushes
// are 68, more than the distance of 10, so the upright sides are tried and below fits first.
it('places a panel below a target that leaves no room beside it', () => {
  const target = { left: 50, top: 100, width: 400, height: 200 };
  const options = { position: TooltipPosition.RIGHT, distance: 10 };
  expect(getPanelPlacement(target, { width: 100, height: 50 }, { width: 500, height: 500 }, options)).toEqual({
    left: 200,
    top: 310,
    side: 'bottom',
  });
});

// The far side starts at 80 + 150 + 10 = 240. With a width of 350 it would start at 440 and end at
// 540, past the limit of 492, so the panel stays.
it.each([
  ['beside a box that it would cover', { left: 80, top: 90, width: 150 }, 240],
  ['where it is, below that box', { left: 80, top: 0, width: 150 }, 70],
  ['where it is, when there is no room on the far side', { left: 80, top: 90, width: 350 }, 70],
])('puts a panel %s', (_name, box, left) => {
  const placement = { left: 70, top: 100, side: TooltipPosition.RIGHT };
  const size = { width: 100, height: 50 };
  const options = { distance: 10 };
  expect(stepBeside(placement, size, { height: 40, ...box }, { width: 500, height: 500 }, options).left).toBe(left);
});
