import { type RefObject, useEffect } from 'react';

/** After a drop, browsers hold the pointer to be where the drag began until it moves: a tool there would light up. */
export function useNoHoverAfterDrop(ref: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    const setEvents = (pointerEvents: string) => {
      if (ref.current) ref.current.style.pointerEvents = pointerEvents;
    };
    const holdEvents = () => {
      setEvents('none');
      window.addEventListener('pointermove', () => setEvents(''), { ...options, once: true });
    };
    window.addEventListener('drop', holdEvents, options);
    return () => listening.abort();
  }, [ref]);
}
