import { useEffect } from 'react';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { getCurrentFocus } from '../../focus/focusSelector.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { isInTextField, isPageItself } from '../../utils/keyboard/keyBindings.ts';
import { onBoard } from '../../workspace/shortcuts/shortcutConditions.ts';
import { WORKSPACE_SECTIONS } from '../../workspace/workspaceConstants.ts';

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
  isPageItself(target) || (target instanceof Element && !!target.closest('header') && !isInTextField(target));

/** A browser's keys scroll what was pressed last. On a board that has just been opened that is nothing yet. */
export function useKeyScroll(viewport: HTMLElement) {
  const { getState } = useAppStore();

  useEffect(() => {
    const listeners = new AbortController();
    const { signal } = listeners;

    function handleKeyDown(event: KeyboardEvent) {
      const getDistance = SCROLLS[event.key];
      const hasModifier = event.ctrlKey || event.metaKey || event.altKey || event.shiftKey;
      if (!getDistance || hasModifier || !isOffLists(event) || !onBoard(getState(), event)) return;
      if (getCurrentFocus(getState()) !== WORKSPACE_SECTIONS.CANVAS) return;
      // A frame later it is known whether somebody else had a use for the key: an arrow moves what is selected.
      requestAnimationFrame(() => {
        if (event.defaultPrevented || signal.aborted) return;
        const distance = getDistance(viewport);
        viewport.scrollBy({ left: distance.x, top: distance.y, behavior: event.repeat ? 'instant' : 'smooth' });
      });
    }

    window.addEventListener('keydown', handleKeyDown, { signal });
    viewport.addEventListener('pointerdown', () => listeners.abort(), { signal, capture: true });
    return () => listeners.abort();
  }, [getState, viewport]);
}
