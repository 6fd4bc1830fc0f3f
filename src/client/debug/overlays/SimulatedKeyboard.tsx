import { useEffect } from 'react';
import { getCurrentlyEditingId } from '../../element/editing/currentlyEditingSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { announceKeyboard } from '../../utils/keyboard/virtualKeyboardEvents.ts';
import { DEBUG_TOOLS } from '../debugConstants.ts';
import { debugToolProperty } from '../debugStateSelector.ts';

const KEYBOARD_HEIGHT = 336;

/** Raises the events of a phone's keyboard while an element is edited, and marks the room that it would take. */
export function SimulatedKeyboard() {
  const isOn = useAppSelector(debugToolProperty(DEBUG_TOOLS.MOBILE, 'simulateMobileKeyboard'));
  const isUp = useAppSelector((state) => isOn && Boolean(getCurrentlyEditingId(state)));

  useEffect(() => {
    if (!isUp) return undefined;
    announceKeyboard(KEYBOARD_HEIGHT);
    return () => announceKeyboard(0);
  }, [isUp]);

  return (
    isUp && (
      <div
        className="SimulatedKeyboard mobile-debug-container debug-mobile-keyboard"
        style={{ height: KEYBOARD_HEIGHT }}
      />
    )
  );
}
