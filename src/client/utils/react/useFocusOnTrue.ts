import type { RefObject } from 'react';
import { useUpdateEffect } from './useUpdateEffect.ts';

/** Focuses the element whenever the flag turns true after mounting. */
export function useFocusOnTrue(ref: RefObject<{ focus(): void } | null>, flag: unknown, delay = 0) {
  useUpdateEffect(() => {
    if (!flag) return;
    if (delay) setTimeout(() => ref.current?.focus(), delay);
    else ref.current?.focus();
  }, [flag]);
}
