/*
 * Keeps a positioned element in step with its target by running the caller's function after
 * renders, on resizing and scrolling, and on request in each animation frame.
 */
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect } from 'react';

/** Calls `place` after every drawing and whenever the element or its surroundings move; with `poll`, in every frame. */
export function useFollowTarget(ref: RefObject<HTMLElement | null>, place: () => void, poll = false) {
  // An effect event sees the latest `place`, so the listeners below need not be attached anew when
  // the caller passes a new function.
  const placeNow = useEffectEvent(place);

  // Without a dependency list this runs after each render, before the browser paints, so the
  // element is not seen at its old place.
  useLayoutEffect(() => placeNow());

  useEffect(() => {
    const update = () => placeNow();
    const observer = 'ResizeObserver' in globalThis ? new ResizeObserver(update) : undefined;
    if (ref.current) observer?.observe(ref.current);
    window.addEventListener('resize', update);
    // Scroll events of inner elements do not bubble; capturing lets the window hear them too.
    window.addEventListener('scroll', update, true);
    return () => {
      observer?.disconnect();
      window.removeEventListener('resize', update);
      window.removeEventListener('scroll', update, true);
    };
  }, [ref]);

  useEffect(() => {
    if (!poll) return;
    let frame = requestAnimationFrame(function step() {
      placeNow();
      // The newest handle is kept, so that the cleanup cancels the frame that is still pending.
      frame = requestAnimationFrame(step);
    });
    return () => cancelAnimationFrame(frame);
  }, [poll]);
}
