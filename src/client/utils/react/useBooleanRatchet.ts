import { useRef } from 'react';

/** The value while it is truthy, and from then on the last truthy one. */
export function useBooleanRatchet<T>(value: T): T {
  const held = useRef(value);
  if (value) held.current = value;
  return held.current;
}
