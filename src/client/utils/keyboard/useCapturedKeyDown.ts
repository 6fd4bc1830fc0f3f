import { useEffect, useEffectEvent } from 'react';

/** Hears every key before the rest of the page does. */
export function useCapturedKeyDown(handleKeyDown: (event: KeyboardEvent) => void) {
  const handleLatest = useEffectEvent(handleKeyDown);

  useEffect(() => {
    const listener = (event: KeyboardEvent) => handleLatest(event);
    window.addEventListener('keydown', listener, true);
    return () => window.removeEventListener('keydown', listener, true);
  }, []);
}
