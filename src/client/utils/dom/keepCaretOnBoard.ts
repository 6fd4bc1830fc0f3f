/**
 * Buttons in elements can begin a drag, but for a player's, and the toolbar sees to its own. Of the links, those of a
 * popup open dialogs.
 */
const KEEPING = ':is(button, .PopupPanel a):not(.Element *, #toolbar *), .FileMediaPlayer button';

/**
 * Whoever presses a button with the mouse while writing on the board goes on writing, unless it leads to another field.
 * A finger takes the keyboard off the screen.
 */
export function keepCaretOnBoard() {
  let isMouse = false;
  let pressed: HTMLElement | null = null;
  const notePointer = ({ pointerType }: PointerEvent) => (isMouse = pointerType === 'mouse');
  function keepCaret(event: MouseEvent) {
    const isWriting = document.activeElement?.matches('.Element [contenteditable]');
    const button = event.target instanceof Element ? event.target.closest<HTMLElement>(KEEPING) : null;
    pressed = isMouse && isWriting ? button : null;
    if (pressed) event.preventDefault();
  }
  /** Right after the press, Tab leads into the popup that it has opened, and writes no blanks behind it. */
  function enterPopup(event: KeyboardEvent) {
    if (event.key === 'Tab' && pressed?.matches('[aria-expanded=true]')) {
      event.stopPropagation();
      pressed.focus();
    }
    pressed = null;
  }
  window.addEventListener('pointerdown', notePointer, { capture: true });
  window.addEventListener('mousedown', keepCaret, { capture: true });
  window.addEventListener('keydown', enterPopup, { capture: true });
}
