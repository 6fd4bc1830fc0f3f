import type { KeyboardEvent, SyntheticEvent } from 'react';

/** Enter and Space on a focused control belong to that control, not to the board's shortcuts. */
export function keepActivationKeys(event: KeyboardEvent) {
  if (event.key === 'Enter' || event.key === ' ') event.stopPropagation();
}

/** The caret and the selection stay where they are. */
export function keepToItself(event: SyntheticEvent) {
  event.preventDefault();
  event.stopPropagation();
}

/** Keeps keys in a popup: the board's shortcuts would act on the selection. Escape goes on to close the popup. */
export function keepKeys(event: KeyboardEvent) {
  if (event.key !== 'Escape') event.stopPropagation();
}
