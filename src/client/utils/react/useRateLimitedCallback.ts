import { debounce, throttle } from 'es-toolkit/compat';
import { type DependencyList, useEffect, useRef, useState } from 'react';

type Callback<Args extends unknown[]> = (...args: Args) => unknown;
type RateLimited<Args extends unknown[]> = { (...args: Args): void; cancel(): void; flush(): void };

function useRateLimitedCallback<Args extends unknown[]>(
  limit: (run: Callback<Args>) => RateLimited<Args>,
  callback: Callback<Args>,
  dependencies: DependencyList | undefined,
) {
  const latest = useRef(callback);
  const [limited] = useState(() => limit((...args) => latest.current(...args)));

  useEffect(() => {
    latest.current = callback;
  }, dependencies);
  useEffect(() => limited.cancel, dependencies ?? []);

  return limited;
}

/** One function for the life of the view. A change of the dependencies, and unmounting, drop a held call. */
export const useDebouncedCallback = <Args extends unknown[]>(
  callback: Callback<Args>,
  wait: number,
  dependencies?: DependencyList,
) => useRateLimitedCallback<Args>((run) => debounce(run, wait), callback, dependencies);

/** As `useDebouncedCallback`, but the first call runs at once and the later ones once per wait. */
export const useThrottledCallback = <Args extends unknown[]>(
  callback: Callback<Args>,
  wait: number,
  dependencies?: DependencyList,
) => useRateLimitedCallback<Args>((run) => throttle(run, wait), callback, dependencies);
