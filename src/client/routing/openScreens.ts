import { useSyncExternalStore } from 'react';
import { flushSync } from 'react-dom';

let areOpen = true;
const listeners = new Set<() => void>();

function setOpen(next: boolean) {
  areOpen = next;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/**
 * Takes every screen off the page at once. Each editor saves what is open in it as it goes, so it needs to know nothing
 * of sign-outs: the store may start anew afterwards.
 */
export function closeScreens() {
  if (areOpen) flushSync(() => setOpen(false));
}

export const reopenScreens = () => setOpen(true);

export const useAreScreensOpen = () => useSyncExternalStore(subscribe, () => areOpen);
