import { renderHook } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { zoomState } from '../../canvas/zoom/zoomStateSingleton.ts';
import { fakeIntersectionObserver } from '../../testing/fakeObservers.ts';
import { currentlyVisibleElementsSingleton } from './currentlyVisibleElementsSingleton.ts';
import { getObserverRootOptions } from './observerRootOptions.ts';
import { useElementContentVisibility } from './useElementContentVisibility.ts';

beforeEach(() => fakeIntersectionObserver.install());

function watch() {
  const nodeRef = { current: document.createElement('div') };
  const onVisibilityChange = vi.fn();
  const options = { elementId: 'a', enable: true, observerRootOptions: getObserverRootOptions('INBOX') };
  const { unmount } = renderHook(() =>
    useElementContentVisibility(nodeRef, { ...options, setContentVisibility: true, onVisibilityChange }),
  );
  const entry = (isIntersecting: boolean, size = 10) => ({
    target: nodeRef.current,
    isIntersecting,
    boundingClientRect: { width: size, height: size },
  });
  return { node: nodeRef.current, entry, onVisibilityChange, unmount };
}

it('goes by the newest entry of a report, and forgets an element that has gone', () => {
  const { node, entry, unmount } = watch();
  fakeIntersectionObserver.report(entry(false), entry(true));
  expect(currentlyVisibleElementsSingleton.getIsVisible('a')).toBe(true);
  expect(node.style.getPropertyValue('content-visibility')).toBe('visible');

  unmount();
  expect(currentlyVisibleElementsSingleton.getIsVisible('a')).toBe(false);
});

it('skips the contents of a far element only once its view is there, as it keeps the height from then', () => {
  const { node, entry } = watch();
  fakeIntersectionObserver.report(entry(false));
  expect(node.style.getPropertyValue('content-visibility')).toBe('visible');

  node.append('Note');
  fakeIntersectionObserver.report(entry(false));
  expect(node.style.getPropertyValue('content-visibility')).toBe('auto');
});

it('ignores a node that is not laid out', () => {
  const { entry, onVisibilityChange } = watch();
  fakeIntersectionObserver.report(entry(false, 0));
  expect(onVisibilityChange).not.toHaveBeenCalled();
});

it('applies only the last state of a zoom gesture, when it ends', () => {
  const { entry, onVisibilityChange } = watch();
  zoomState.setIsZooming(true);
  fakeIntersectionObserver.report(entry(true));
  fakeIntersectionObserver.report(entry(false));
  expect(onVisibilityChange).not.toHaveBeenCalled();

  zoomState.setIsZooming(false);
  expect(onVisibilityChange.mock.calls).toEqual([[false]]);
});
