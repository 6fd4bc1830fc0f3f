import type { RefObject } from 'react';

/** A transition that never starts never ends, hence the time limit. Returns the function that cancels both. */
export function runOnTransitionEndWithTimeout(
  ref: RefObject<Element | null>,
  callback: () => void,
  timeout = 1000,
  onTimeout?: () => void,
): () => void {
  const element = ref.current;
  const timer = setTimeout(() => {
    onTimeout?.();
    finish();
  }, timeout);

  function cancel() {
    clearTimeout(timer);
    element?.removeEventListener('transitionend', handleTransitionEnd);
  }
  function finish() {
    cancel();
    callback();
  }
  function handleTransitionEnd(event: Event) {
    // The transitions of children bubble up here too.
    if (event.target === element) finish();
  }

  element?.addEventListener('transitionend', handleTransitionEnd);
  return cancel;
}
