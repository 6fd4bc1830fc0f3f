import { toCssPx } from '../cssUtil.ts';
import { setVirtualKeyboardHeight } from './virtualKeyboardHeight.ts';

type KeyboardShowEvent = Event & { keyboardHeight: number };

// The native apps raise these events themselves. In a browser they are made from the size of the visual viewport.
declare global {
  interface WindowEventMap {
    keyboardWillShow: KeyboardShowEvent;
    keyboardDidShow: KeyboardShowEvent;
    keyboardWillHide: Event;
  }
}

/** A smaller loss of height is taken for the browser's own bars, which come and go. */
const MIN_KEYBOARD_HEIGHT = 120;

export function announceKeyboard(keyboardHeight: number) {
  const types = keyboardHeight > 0 ? ['keyboardWillShow', 'keyboardDidShow'] : ['keyboardWillHide'];
  for (const type of types) window.dispatchEvent(Object.assign(new Event(type), { keyboardHeight }));
}

export function announceBrowserKeyboard(signal: AbortSignal) {
  const viewport = window.visualViewport;
  let announced = 0;

  function measure() {
    if (!viewport) return;
    const lost = Math.round(window.innerHeight - viewport.height * viewport.scale);
    // A browser may push the page up to show the caret; the keyboard then covers that much less of it.
    const height = lost < MIN_KEYBOARD_HEIGHT ? 0 : Math.max(1, Math.round(lost - viewport.offsetTop));
    if (height !== announced) announceKeyboard(height);
    announced = height;
  }
  viewport?.addEventListener('resize', measure, { signal });
  viewport?.addEventListener('scroll', measure, { signal });
}

function applyHeight(height: number) {
  // The last height stays in the style, for what slides away with the keyboard.
  if (height > 0) document.body.style.setProperty('--keyboard-height', toCssPx(height));
  document.body.classList.toggle('keyboard-open', height > 0);
  setVirtualKeyboardHeight(height);
}

export function followKeyboardHeight(signal: AbortSignal) {
  window.addEventListener('keyboardWillShow', ({ keyboardHeight }) => applyHeight(keyboardHeight), { signal });
  window.addEventListener('keyboardDidShow', ({ keyboardHeight }) => applyHeight(keyboardHeight), { signal });
  window.addEventListener('keyboardWillHide', () => applyHeight(0), { signal });
  signal.addEventListener('abort', () => applyHeight(0));
}
