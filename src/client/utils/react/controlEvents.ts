import type { KeyboardEvent, SyntheticEvent } from 'react';
import { typesCharacter } from '../keyboard/keyBindings.ts';
import { hasArrowKeyCode } from '../keyboard/keyboardUtility.ts';

/** Enter and Space on a focused control belong to that control, not to the board's shortcuts. */
export function keepActivationKeys(event: KeyboardEvent) {
  if (event.key === 'Enter' || event.key === ' ') event.stopPropagation();
}

/**
 * What is typed on a player is meant for it: many know M and K, and the arrows lead through a film. The board would write
 * into what is selected, or move it.
 */
export function keepPlayerKeys(event: KeyboardEvent) {
  if (typesCharacter(event.nativeEvent) || hasArrowKeyCode(event)) event.stopPropagation();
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
