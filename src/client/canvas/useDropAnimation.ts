import { useLayoutEffect, useRef } from 'react';
import { prefersReducedMotion } from '../platform/platformBrowserUtils.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { getDroppedElementIdsSelector } from '../utils/dnd/draggingSelector.ts';

const PUT_DOWN = { duration: 160, easing: 'ease-out' };

/** No more sheets than this are animated, because each gets a graphics layer of its own. */
const MAX_ANIMATED_COUNT = 20;

// The sheet turns, not the element around it, which is being measured. For the same reason a column does not turn.
function putDown(elementId: string) {
  const sheet = document.querySelector(`.CanvasElement [data-element-id="${elementId}"] .drag-handle`);
  if (!sheet) return undefined;
  const rotate = sheet.querySelector('[data-element-id]') ? '0deg' : '-1.5deg';
  return sheet.animate([{ offset: 0, rotate, boxShadow: 'var(--shadow-lifted)' }], PUT_DOWN);
}

/** Lets dropped elements settle from the look of their previews. The next drag ends it. */
export function useDropAnimation() {
  const droppedIds = useAppSelector(getDroppedElementIdsSelector);
  const droppedBeforeMount = useRef(droppedIds);

  useLayoutEffect(() => {
    if (!droppedIds || droppedIds === droppedBeforeMount.current || droppedIds.length > MAX_ANIMATED_COUNT) return;
    if (prefersReducedMotion()) return;

    const animations = droppedIds.map(putDown);
    return () => {
      for (const animation of animations) animation?.cancel();
    };
  }, [droppedIds]);
}
