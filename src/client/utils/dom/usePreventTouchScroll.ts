/*
 * Holds back touch scrolling of the marked section around a pressed handle until the pointer is
 * released or cancelled, or the component unmounts.
 */
import { type PointerEvent, useCallback, useEffect, useRef } from 'react';
import { preventDefault } from './domUtil.ts';
import { getParentScrollableSection } from './scrollableParents.ts';

/** For a drag handle: while it is held, a moving finger does not scroll the section around it. */
export function usePreventTouchScroll() {
  const registration = useRef<AbortController>(undefined);
  useEffect(() => () => registration.current?.abort(), []);

  const onPointerDown = useCallback((event: PointerEvent) => {
    const section = getParentScrollableSection(event.target as Element);
    if (!section) return;

    registration.current?.abort();
    const controller = new AbortController();
    // One signal carries all three listeners, so a single abort removes them together.
    const { signal } = controller;
    registration.current = controller;
    // Only a listener that is not passive can cancel a touchmove.
    section.addEventListener('touchmove', preventDefault, { passive: false, signal });
    document.addEventListener('pointerup', () => controller.abort(), { signal });
    document.addEventListener('pointercancel', () => controller.abort(), { signal });
  }, []);

  return { onPointerDown };
}
