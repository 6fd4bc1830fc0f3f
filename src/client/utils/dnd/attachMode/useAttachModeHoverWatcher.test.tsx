import { act, renderHook } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { HOVER_DELAY_DEFAULT } from './createRestTimer.ts';
import { useAttachModeHoverWatcher } from './useAttachModeHoverWatcher.ts';

type Hover = Partial<Parameters<typeof useAttachModeHoverWatcher>[0]>;

function hoverOver(initialProps: Hover = {}) {
  const store = createBoardStore();
  document.body.innerHTML = '<div class="Element" data-element-id="host"></div>';
  return renderHook(
    (hover: Hover) =>
      useAttachModeHoverWatcher({ elementId: 'host', isHovered: true, isHoveredShallow: true, ...hover }),
    { initialProps, wrapper: ({ children }) => <Provider store={store as never}>{children}</Provider> },
  );
}

const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
const dragOver = (pageX: number) => document.dispatchEvent(Object.assign(new Event('dragover'), { pageX, pageY: 0 }));
const countPaddings = () => document.querySelectorAll('.attach-mode-drop-padding').length;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('CSS', { escape: String });
});
afterEach(() => void vi.useRealTimers());

it('starts when the pointer rests, outlasts a nested target, and ends when the drag leaves', () => {
  const { result, rerender } = hoverOver();
  for (const pageX of [10, 30, 50]) {
    dragOver(pageX);
    wait(HOVER_DELAY_DEFAULT - 100);
  }
  expect(result.current).toBe(false);

  dragOver(50);
  wait(100);
  rerender({ isHoveredShallow: false });
  wait(100);
  expect([result.current, countPaddings()]).toEqual([true, 1]);

  rerender({ isHovered: false, isHoveredShallow: false });
  wait(100);
  expect([result.current, countPaddings()]).toEqual([false, 0]);
});

it.each([
  [{ immediatelyEnterAttachMode: true }, 0, true],
  [{ disableAttachMode: true }, HOVER_DELAY_DEFAULT, false],
])('with %j, after %i ms: %s', (hover, ms, expected) => {
  const { result } = hoverOver(hover);
  wait(ms);
  expect(result.current).toBe(expected);
});
