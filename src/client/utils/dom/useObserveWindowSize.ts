/*
 * Gives a component the window's inner size and keeps it current through a throttled resize
 * listener, which is removed on unmount.
 */
import { useEffect, useState } from 'react';
import { useThrottledCallback } from '../react/useRateLimitedCallback.ts';
import { getWindowInnerSize } from './domUtil.ts';

export function useObserveWindowSize(interval = 100) {
  const [size, setSize] = useState(getWindowInnerSize);
  const measure = useThrottledCallback(() => setSize(getWindowInnerSize()), interval, []);

  useEffect(() => {
    window.addEventListener('resize', measure);
    return () => window.removeEventListener('resize', measure);
  }, [measure]);

  return size;
}
