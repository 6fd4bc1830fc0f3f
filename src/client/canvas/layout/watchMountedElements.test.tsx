import { range } from 'es-toolkit';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { notePendingView } from '../../routing/pendingViews.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { fakeResizeObserver } from '../../testing/fakeObservers.ts';
import { forgetElementSizes, rememberElementSize } from './elementBoxes.ts';
import { createMountedElementsWatcher } from './watchMountedElements.ts';

const card = (id: string) => ({ id, location: inList('column') });

/** A board with a column at its top, and a view that begins 300 grid units below. */
function scrollPastColumn(columnHeight: number) {
  const store = createBoardStore({ id: 'column', elementType: 'COLUMN', location: onCanvas('board') }, card('first'));
  const viewport = document.createElement('div');
  Object.defineProperties(viewport, { clientWidth: { value: 800 }, clientHeight: { value: 600 } });
  viewport.scrollTop = 3000;

  const measure = (height: number) => {
    const column = getElements(store.getState()).get('column');
    if (column) rememberElementSize(column, { width: 34, height });
  };
  measure(columnHeight);
  const watcher = createMountedElementsWatcher(store, 'board', viewport);
  watcher.subscribe(() => {});
  return { store, measure, isMounted: () => watcher.getShown().elements.length === 1, followView: watcher.followView };
}

beforeEach(() => {
  vi.useFakeTimers();
  fakeResizeObserver.install();
});

afterEach(() => {
  vi.useRealTimers();
  forgetElementSizes();
});

it('keeps a column that is too short for the view while it is half drawn', async () => {
  const { measure, isMounted, followView } = scrollPastColumn(400);
  const noteDrawn = notePendingView();
  measure(60);
  await vi.advanceTimersByTimeAsync(1000);
  followView();
  expect(isMounted()).toBe(true);

  noteDrawn();
  await vi.advanceTimersByTimeAsync(1000);
  followView();
  expect(isMounted()).toBe(false);
});

it('measures a column anew that others have filled out of view', async () => {
  const { store, isMounted } = scrollPastColumn(60);
  await vi.advanceTimersByTimeAsync(1000);
  expect(isMounted()).toBe(false);

  store.dispatch(loadTestElements(...range(40).map((index) => card(`${index}`))));
  await vi.advanceTimersByTimeAsync(200);
  expect(isMounted()).toBe(true);
});
