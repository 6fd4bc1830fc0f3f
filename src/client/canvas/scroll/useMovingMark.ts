import { debounce } from 'es-toolkit';
import { useEffect } from 'react';
import { zoomState } from '../zoom/zoomStateSingleton.ts';

const MOVING_ATTRIBUTE = 'data-moving';
const REST_MS = 200;

/** Marks the viewport while it scrolls or zooms: each element that passes the pointer would start a transition. */
export function useMovingMark(viewport: HTMLElement) {
  useEffect(() => {
    const unmark = debounce(() => viewport.removeAttribute(MOVING_ATTRIBUTE), REST_MS);
    const mark = () => {
      viewport.toggleAttribute(MOVING_ATTRIBUTE, true);
      unmark();
    };

    viewport.addEventListener('scroll', mark, { passive: true });
    zoomState.registerZoomSubscriber(mark);
    return () => {
      viewport.removeEventListener('scroll', mark);
      zoomState.unregisterZoomSubscriber(mark);
      unmark.flush();
    };
  }, [viewport]);
}
