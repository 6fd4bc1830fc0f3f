import { useEffect, useState } from 'react';
import { useUpdatedRef } from './useUpdatedRef.ts';

/** Follows the value once it has stood still for the delay. With a negative delay it does not follow. */
export function useDebounce<T>(value: T, delay: number): T {
  const [settled, setSettled] = useState(() => value);
  const delayRef = useUpdatedRef(delay);

  useEffect(() => {
    if (delayRef.current < 0) return;
    const timer = setTimeout(() => setSettled(() => value), delayRef.current);
    return () => clearTimeout(timer);
  }, [value, delayRef]);

  return settled;
}
