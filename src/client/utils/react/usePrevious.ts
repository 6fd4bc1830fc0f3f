import { useEffect, useRef } from 'react';

/** The value of the render before this one. */
export function usePrevious<T>(value: T, initialValue?: T): T | undefined {
  const previous = useRef(initialValue);
  useEffect(() => {
    previous.current = value;
  });
  return previous.current;
}
