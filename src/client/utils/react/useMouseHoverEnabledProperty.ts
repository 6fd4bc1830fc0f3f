import { useCallback, useState } from 'react';
import { useDebouncedCallback } from './useRateLimitedCallback.ts';

/** A flag that is true once the pointer has rested on a view for the delay. */
export function useMouseHoverEnabledProperty(delay: number) {
  const [enabled, setEnabled] = useState(false);
  const onMouseEnter = useDebouncedCallback(() => setEnabled(true), delay, []);
  const onMouseLeave = useCallback(() => {
    onMouseEnter.cancel();
    setEnabled(false);
  }, [onMouseEnter]);
  return [enabled, onMouseEnter, onMouseLeave] as const;
}
