/*
 * Tests how leaving children are kept, timed and brought back by the transition group and the
 * stall. Fake timers let each test stop just before or at a timeout.
 */
import { act, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AnimationLeaveStall } from './AnimationLeaveStall.tsx';
import { TransitionGroup } from './TransitionGroup.tsx';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * Advancing inside act lets React render the state that the timers set before the next assertion
 * reads the page.
 */
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

/**
 * Each letter is a child keyed by itself, and read lists text and classes in page order.
 */
function renderGroup(initial: string) {
  const group = (keys: string) => (
    <TransitionGroup name="t" timeout={300} leaveTimeout={100}>
      {[...keys].map((key) => (
        <i key={key}>{key}</i>
      ))}
    </TransitionGroup>
  );
  const { container, rerender } = render(group(initial));
  return {
    show: (keys: string) => rerender(group(keys)),
    read: () => [...container.children].map((node) => `${node.textContent} ${node.className}`.trim()),
  };
}

it('keeps a leaving child in its place until its own timeout', () => {
  const { show, read } = renderGroup('abc');
  show('acd');
  expect(read()).toEqual(['a', 'b t-leave t-leave-active', 'c', 'd t-enter t-enter-active']);
  // The leave timeout of 100 ms ends b, while d, which began at the same moment, needs 200 ms more
  // to reach 300.
  wait(100);
  expect(read()).toEqual(['a', 'c', 'd t-enter t-enter-active']);
  wait(200);
  expect(read()).toEqual(['a', 'c', 'd']);
});

it('keeps a child that comes back while it leaves', () => {
  const { show, read } = renderGroup('a');
  show('');
  wait(50);
  show('a');
  // Well past both timeouts, so a leave timer that had outlived the return would show.
  wait(1000);
  expect(read()).toEqual(['a']);
});

it('stalls a child that is gone, and ends the stall when it returns', () => {
  const Tag = ({ forceLeave }: { forceLeave?: boolean }) => (forceLeave ? 'leaving' : 'here');
  const view = (isShown: boolean) => <AnimationLeaveStall delay={700}>{isShown && <Tag />}</AnimationLeaveStall>;
  const { container, rerender } = render(view(true));

  rerender(view(false));
  // The return at 600 ms cancels the first stall; the second absence counts its 700 ms from zero.
  wait(600);
  rerender(view(true));
  expect(container.textContent).toBe('here');
  rerender(view(false));
  wait(699);
  expect(container.textContent).toBe('leaving');
  wait(1);
  expect(container.textContent).toBe('');
});
