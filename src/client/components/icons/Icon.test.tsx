/*
 * Renders icons with a chosen theme and grid size and checks which drawing the chain of icon sets
 * ends at, told apart by width and ink. Sets other than the large light one are fetched on demand,
 * so the tests wait for those pictures. The fetched sets stay in the module from test to test; the
 * last test resets the modules to begin without them.
 */
import { act, render, waitFor } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { Provider } from 'react-redux';
import { expect, expectTypeOf, it, vi } from 'vitest';
import { createAppStore } from '../../store/createAppStore.ts';
import { setTheme } from '../../theme/themeActions.ts';
import { THEMES, type Theme } from '../../theme/themeConstants.ts';
import { setGridSize } from '../../utils/grid/gridActions.ts';
import { GRID, type GridSizeEntry } from '../../utils/grid/gridConstants.ts';
import { Icon } from './Icon.tsx';
import { findDrawing, getIconChain, type IconName, isIconName } from './iconSets.ts';

const { LIGHT, DARK } = THEMES;

function renderIcon(props: ComponentProps<typeof Icon>, theme: Theme, grid: GridSizeEntry) {
  const store = createAppStore([]);
  store.dispatch(setTheme(theme));
  store.dispatch(setGridSize(grid.size, grid.name));
  const { container } = render(
    <Provider store={store}>
      <Icon {...props} />
    </Provider>,
  );

  // Looks the svg up again on each call, since the picture may change between calls. A placeholder
  // answers with the width and ink of the large light drawing.
  function getPicture() {
    const svg = container.querySelector('svg');
    return `${svg?.getAttribute('width')} ${svg?.getAttribute('color')}`;
  }
  return { store, container, getPicture };
}

// For "plus" the small and medium dark sets lack the name, so the large dark one answers with "16
// #F2F2F2" before a light set is asked. "close-x" is in no dark set, so the search goes on to the
// small light one.
it.each([
  ['the set of the grid size', { name: 'task-drag' }, LIGHT, GRID.SMALL, '8 #A3A7AE'],
  ['the dark set of the grid size', { name: 'task-drag' }, DARK, GRID.MEDIUM, '9 #999'],
  ['the size that is asked for', { name: 'close-x', size: 'LARGE' }, LIGHT, GRID.SMALL, '11 #777'],
  ['a larger set, never a smaller one', { name: 'element-card' }, LIGHT, GRID.MEDIUM, '32 #48505E'],
  ['a larger dark set', { name: 'plus' }, DARK, GRID.SMALL, '16 #F2F2F2'],
  ['the light set of the same size when no dark one has it', { name: 'close-x' }, DARK, GRID.SMALL, '8 #929292'],
] as const)('takes its picture from %s', async (_, props, theme, grid, expected) => {
  const { getPicture } = renderIcon(props, theme, grid);
  await waitFor(() => expect(getPicture()).toBe(expected));
});

it('follows the theme and keeps its class', async () => {
  const { store, container, getPicture } = renderIcon({ name: 'toolbar-h1' }, LIGHT, GRID.LARGE);
  // Needs no wait: the large light set is imported statically and is the whole chain here.
  expect(getPicture()).toBe('32 #323B4A');

  act(() => void store.dispatch(setTheme(DARK)));
  await waitFor(() => expect(getPicture()).toBe('32 #F2F2F2'));
  expect(container.querySelector('svg')?.getAttribute('class')).toBe('Icon toolbar-h-1');
});

it('lets no view ask for a name that has no picture', () => {
  expectTypeOf<'notification-clone'>().not.toExtend<IconName>();
  expect(['notification-card', 'notification-clone', 'constructor'].filter(isIconName)).toEqual(['notification-card']);
  // An object literal inherits "constructor", so a lookup that did not insist on own keys would
  // find a function instead of a drawing.
  expect(findDrawing(getIconChain(false, 'LARGE'), 'constructor')).toBeUndefined();
});

it('leaves a placeholder of its size when a set cannot be loaded', async () => {
  // The page is served, so this is no outage to wait out.
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response());
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Without the reset, a large dark set that an earlier test had fetched would be used, and the
  // mocked import would never run.
  vi.resetModules();
  vi.doMock('./dark/large/index.ts', () => Promise.reject(new Error('offline')));
  const { IconDark } = await import('./Icon.tsx');

  const { container } = render(<IconDark name="plus" />);
  await waitFor(() => expect(warn).toHaveBeenCalledOnce());
  const svg = container.querySelector('svg');
  // The width is that of the large light "plus"; the empty list of shapes leaves no path.
  expect([svg?.getAttribute('class'), svg?.getAttribute('width')]).toEqual(['Icon loading', '16']);
  expect(svg?.querySelector('path')).toBeNull();
});
