/**
 * Buttons in elements can begin a drag, but for a player's, and the toolbar sees to its own. Those with a role, such as a
 * slider's, have keys of their own. Of the links, those of a popup open dialogs.
 */
const KEEPING = ':is(button:not([role]), .PopupPanel a):not(.Element *, #toolbar *), .FileMediaPlayer button';

/**
 * Whoever presses a button with the mouse while writing on the board goes on writing, unless it leads to another field.
 * A finger takes the keyboard off the screen.
 */
export function keepCaretOnBoard() {
  let isMouse = false;
  let pressed: HTMLElement | null = null;
  const notePointer = ({ pointerType }: PointerEvent) => (isMouse = pointerType === 'mouse');
  const isWriting = () => !!document.activeElement?.matches('.Element [contenteditable], .LinkEditor input');
  function keepCaret(event: MouseEvent) {
    const button = event.target instanceof Element ? event.target.closest<HTMLElement>(KEEPING) : null;
    pressed = isMouse && isWriting() ? button : null;
    if (pressed) event.preventDefault();
  }
  /** Right after the press, Tab leads into the popup that it has opened, or on in it, and writes no blanks behind it. */
  function enterPopup(event: KeyboardEvent) {
    const button = pressed;
    pressed = null;
    if (event.key !== 'Tab' || !isWriting() || !button?.matches('[aria-expanded=true], .PopupPanel *')) return;
    event.stopPropagation();
    button.focus();
    // The popup hears the key there, and closes if the focus goes past it.
    button.dispatchEvent(new KeyboardEvent('keydown', event));
  }
  window.addEventListener('pointerdown', notePointer, { capture: true });
  window.addEventListener('mousedown', keepCaret, { capture: true });
  window.addEventListener('keydown', enterPopup, { capture: true });
}
