import { useRef } from 'react';

/** Lets a long-lived listener or timer read the latest render's value. */
export function useUpdatedRef<T>(value: T) {
  const ref = useRef(value);
  ref.current = value;
  return ref;
}
