import { useSyncExternalStore } from 'react';

let height = 0;
const subscribers = new Set<() => void>();

function subscribe(subscriber: () => void) {
  subscribers.add(subscriber);
  return () => subscribers.delete(subscriber);
}

export function setVirtualKeyboardHeight(newHeight: number) {
  height = newHeight;
  for (const subscriber of subscribers) subscriber();
}

/** In pixels; 0 while no on-screen keyboard is up. */
export const getVirtualKeyboardHeight = () => height;

export const useVirtualKeyboardHeight = () => useSyncExternalStore(subscribe, getVirtualKeyboardHeight);
