/**
 * Whoever presses a button with the mouse while writing on the board goes on writing, unless it leads to another field.
 * Buttons in elements can begin a drag, and the toolbar sees to its own. A finger takes the keyboard off the screen.
 */
export function keepCaretOnBoard() {
  let isMouse = false;
  const notePointer = ({ pointerType }: PointerEvent) => (isMouse = pointerType === 'mouse');
  function keepCaret(event: MouseEvent) {
    const isWriting = document.activeElement?.matches('.Element [contenteditable]');
    const isOnButton = event.target instanceof Element && event.target.closest('button:not(.Element *, #toolbar *)');
    if (isMouse && isWriting && isOnButton) event.preventDefault();
  }
  window.addEventListener('pointerdown', notePointer, { capture: true });
  window.addEventListener('mousedown', keepCaret, { capture: true });
}
