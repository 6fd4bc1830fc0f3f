import { useEffect, useRef } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';

const PEN_MODE_TIME = 2 * SECOND;

/** Answers a test for whether a pen is in use, or just was. A touch is then a resting hand, and means nothing. */
export function usePenMode() {
  const penModeEnd = useRef(0);

  useEffect(() => {
    function notePen({ pointerType, buttons }: PointerEvent) {
      if (pointerType === 'pen') penModeEnd.current = buttons ? Infinity : Date.now() + PEN_MODE_TIME;
    }
    const listening = new AbortController();
    for (const type of ['pointerdown', 'pointermove', 'pointerup', 'pointercancel'] as const) {
      document.addEventListener(type, notePen, { capture: true, signal: listening.signal });
    }
    return () => listening.abort();
  }, []);

  return () => Date.now() < penModeEnd.current;
}
