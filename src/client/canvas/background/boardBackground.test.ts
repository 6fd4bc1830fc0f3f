import { expect, it } from 'vitest';
import { getBackground } from '#common/elements/utils/elementPropertyUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { resetBoardBackgroundToDefault, updateCurrentBoardBackground } from './boardBackgroundActions.ts';
import { getBackgroundColorCssValue, getIsDefaultBackground } from './boardBackgroundUtils.ts';

it.each([
  ['#24423a', '#24423a'],
  ['GREEN', 'var(--color-canvas-green, #d9ebe6)'],
  ['MAUVE', undefined],
  ['url(https://example.com/a.png)', undefined],
])('paints %s as %s', (color, expected) => {
  expect(getBackgroundColorCssValue({ content: { background: { color } } })).toBe(expected);
});

it.each([
  [null, undefined, true],
  [{ showGrid: false }, undefined, false],
  [{ showGrid: false }, false, true],
  [{ color: 'GREEN' }, undefined, false],
])('takes %j as the default for a user whose grid setting is %s: %s', (background, showGrid, expected) => {
  expect(getIsDefaultBackground({ content: { background } }, { settings: { showGrid } })).toBe(expected);
});

it('keeps the grid when the colour changes, and drops both on a reset', () => {
  const store = createBoardStore();
  store.dispatch(updateCurrentBoardBackground({ showGrid: false }));
  store.dispatch(updateCurrentBoardBackground({ color: 'GREEN' }));
  expect(getBackground(store.element('board'))).toEqual({ showGrid: false, color: 'GREEN' });

  store.dispatch(resetBoardBackgroundToDefault());
  expect(getBackground(store.element('board'))).toBeNull();
});
