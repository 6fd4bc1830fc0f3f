import { createContext, useLayoutEffect } from 'react';
import { pressAgain } from './contentEditable.ts';
import { isForInputMethod, isInTextField, typesCharacter } from './keyBindings.ts';
import { createTypingBuffer, isCharacter, type PressedKey } from './typingBufferSingleton.ts';

/** In milliseconds. A view may focus its field only in the next frame, and a form has to get to know its fields. */
const SETTLING_TIME = 80;
/** What somebody has written waits this long at most: on a busy machine, a field gets the focus later. */
const MAX_SETTLING_TIME = 1000;

const heldKeys = createTypingBuffer();
let holderCount = 0;
let listening: AbortController | undefined;
let settling: ReturnType<typeof setTimeout> | undefined;

/** Something that is read at first, and opens for writing with the first character or line break. */
const takesFirstCharacter = (node: Element | null) => !!node?.matches('[data-takes-first-character]');

/** A field behind the open view is no longer meant, even when it still has the focus. */
const isInOpenView = (node: Element | null) =>
  takesFirstCharacter(node) ||
  (isInTextField(node) && !!node?.closest('.Modal, .OutsideClickManager, .TypingCatcher, form'));

function holdKey(event: KeyboardEvent) {
  if (isForInputMethod(event) || (isInOpenView(event.target as Element) && !heldKeys.hasChars())) return;
  if (typesCharacter(event)) heldKeys.addChar(event.key);
  else if (!heldKeys.addKey(event)) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

function pressHeldKey(pressed: PressedKey) {
  const node = document.activeElement;
  if (!takesFirstCharacter(node)) pressAgain(pressed);
  // A blank would close what is read.
  else if (pressed.key === 'Enter' || (isCharacter(pressed) && pressed.key !== ' '))
    node?.dispatchEvent(new KeyboardEvent('keydown', { ...pressed, bubbles: true, cancelable: true }));
}

function stopListening() {
  listening?.abort();
  listening = undefined;
}

/** Presses the held keys, of which one may lead to another field. Without any field they are forgotten. */
async function pressHeldKeys() {
  stopListening();
  await heldKeys.replay(pressHeldKey, () => isInOpenView(document.activeElement));
  heldKeys.clear();
}

function settle(deadline: number) {
  settling = setTimeout(() => {
    const isFieldMissing = heldKeys.hasChars() && !isInOpenView(document.activeElement);
    if (isFieldMissing && performance.now() < deadline) settle(deadline);
    else void pressHeldKeys();
  }, SETTLING_TIME);
}

/** Answers the function that ends it. What was typed for a view that is closed before it has come is meant for no other. */
function holdKeys(isComing?: () => boolean) {
  holderCount++;
  clearTimeout(settling);
  if (!listening) {
    listening = new AbortController();
    window.addEventListener('keydown', holdKey, { capture: true, signal: listening.signal });
  }
  return () => {
    holderCount--;
    if (holderCount > 0) return;
    if (!isComing?.()) return settle(performance.now() + MAX_SETTLING_TIME);
    stopListening();
    heldKeys.clear();
  };
}

/** Stands in for a view that takes the keyboard when it comes: what is typed meanwhile is meant for its field. */
export function KeysHeld({ isComing }: { isComing?: () => boolean }) {
  useLayoutEffect(() => holdKeys(isComing), [isComing]);
  return null;
}

/** True where a view that takes the keyboard is opened, so that whatever fetches its code holds the keys. */
export const TakesKeyboardContext = createContext(false);
