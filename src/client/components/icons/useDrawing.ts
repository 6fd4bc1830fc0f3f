import { useEffect, useSyncExternalStore } from 'react';
import { findDrawing, type IconChain, preloadIconChain, subscribeToIconSets } from './iconSets.ts';

/** Looks a name up, and loads the sets of the chain when the answer needs them. */
export function useDrawing(chain: IconChain, name: string) {
  const found = useSyncExternalStore(subscribeToIconSets, () => findDrawing(chain, name));

  useEffect(() => {
    if (found === 'loading') preloadIconChain(chain);
  }, [found, chain]);

  return found;
}
