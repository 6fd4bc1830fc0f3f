import { useEffect } from 'react';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { isInTextField, isPageItself } from '../../utils/keyboard/keyBindings.ts';
import { onBoard } from '../../workspace/shortcuts/shortcutConditions.ts';

const ARROW_STEP_PX = 40;
const PAGE_SHARE = 0.875;

const SCROLLS: Record<string, ((viewport: HTMLElement) => Point) | undefined> = {
  ArrowLeft: () => getPoint(-ARROW_STEP_PX, 0),
  ArrowRight: () => getPoint(ARROW_STEP_PX, 0),
  ArrowUp: () => getPoint(0, -ARROW_STEP_PX),
  ArrowDown: () => getPoint(0, ARROW_STEP_PX),
  PageUp: ({ clientHeight }) => getPoint(0, -clientHeight * PAGE_SHARE),
  PageDown: ({ clientHeight }) => getPoint(0, clientHeight * PAGE_SHARE),
  Home: ({ scrollHeight }) => getPoint(0, -scrollHeight),
  End: ({ scrollHeight }) => getPoint(0, scrollHeight),
};

/** Whether the key is the canvas's. A list that has the focus is scrolled by the browser. */
const isOffLists = ({ target }: Event) =>
  isPageItself(target) ||
  (target instanceof Element && !!target.closest('header, .PresentationControls') && !isInTextField(target));

/** A browser's keys scroll the canvas or the list that was pressed last. These stand in when there is none. */
export function useKeyScroll(viewport: HTMLElement) {
  const { getState } = useAppStore();

  useEffect(() => {
    const listeners = new AbortController();
    const { signal } = listeners;
    let pressed: Element | null = null;

    function notePress({ target }: Event) {
      pressed = target instanceof Element ? target.closest('[data-scrollable]') : null;
    }

    function handleKeyDown(event: KeyboardEvent) {
      const getDistance = SCROLLS[event.key];
      const hasModifier = event.ctrlKey || event.metaKey || event.altKey || event.shiftKey;
      if (!getDistance || hasModifier || pressed?.isConnected || !isOffLists(event)) return;
      if (!onBoard(getState(), event) || !activePopupSelector(getState()).isEmpty()) return;
      // A frame later it is known whether somebody else had a use for the key: an arrow moves what is selected.
      requestAnimationFrame(() => {
        if (event.defaultPrevented || signal.aborted) return;
        const distance = getDistance(viewport);
        viewport.scrollBy({ left: distance.x, top: distance.y, behavior: event.repeat ? 'instant' : 'smooth' });
      });
    }

    window.addEventListener('pointerdown', notePress, { signal, capture: true });
    window.addEventListener('keydown', handleKeyDown, { signal });
    return () => listeners.abort();
  }, [getState, viewport]);
}
