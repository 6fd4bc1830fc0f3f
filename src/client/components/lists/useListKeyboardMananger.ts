/*
 * Turns arrow keys, Tab and Enter on the referenced element into calls that move through a list or
 * pick from it.
 */
import { type RefObject, useLayoutEffect } from 'react';
import { isForInputMethod } from '../../utils/keyboard/keyBindings.ts';

/** Tab walks the list too, so the view must offer another way out, such as Escape. */
export function useListKeyboardManager(
  moveUp: () => void,
  moveDown: () => void,
  select: () => void,
  ref: RefObject<HTMLElement | null>,
) {
  // Callbacks that change with each render swap the listener each time, before the browser paints.
  useLayoutEffect(() => {
    function handleKeyDown(event: KeyboardEvent) {
      const actions: Record<string, () => void> = {
        ArrowDown: moveDown,
        ArrowUp: moveUp,
        Tab: event.shiftKey ? moveUp : moveDown,
        Enter: select,
      };
      const action = actions[event.key];
      // Keys meant for an input method keep their default, so confirming a composed word picks
      // nothing.
      if (!action || isForInputMethod(event)) return;
      event.preventDefault();
      action();
    }

    const element = ref.current;
    element?.addEventListener('keydown', handleKeyDown);
    return () => element?.removeEventListener('keydown', handleKeyDown);
  }, [moveUp, moveDown, select, ref]);
}
