import { useEffect, useState } from 'react';
import { useAppStore } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { isInTextField, isTyping, matchesKeys } from '../../utils/keyboard/keyBindings.ts';
import { getElementOpenedBySpace } from '../../workspace/shortcuts/navigationKeyboardShortcutActions.ts';
import { onBoardOffControls } from '../../workspace/shortcuts/shortcutConditions.ts';
import { trackGrab } from './trackGrab.ts';
import './CanvasGrab.scss';

const MIDDLE_BUTTON = 1;

/** The hand: a drag moves the canvas while Space is held, and always with the middle button. */
export function CanvasGrab({ viewport }: { viewport: HTMLElement }) {
  const store = useAppStore();
  const [isEnabled, setIsEnabled] = useState(false);
  const [isGrabbing, setIsGrabbing] = useState(false);

  useEffect(() => {
    const listeners = new AbortController();
    const { signal } = listeners;
    let stop: (() => void) | undefined;

    function handleKeyDown(event: KeyboardEvent) {
      // A key that is held since before this board was opened has done its work.
      if (event.repeat || !matchesKeys(event, 'space') || isTyping(event)) return;
      const state = store.getState();
      if (onBoardOffControls(state, event) && !getElementOpenedBySpace(state)) setIsEnabled(true);
    }

    function handleMouseDown(press: MouseEvent) {
      const isOnBlocker = press.target instanceof Element && press.target.matches('.element-grab-blocker');
      const isHeld = press.button === 0 ? isOnBlocker : press.button === MIDDLE_BUTTON && !isInTextField(press.target);
      if (!isHeld) return;
      press.preventDefault();
      press.stopPropagation();
      stop?.();
      stop = trackGrab({ press, viewport, setGrabbing: setIsGrabbing });
    }

    const disable = () => setIsEnabled(false);
    window.addEventListener('keydown', handleKeyDown, { signal });
    window.addEventListener('keyup', ({ key }) => key === ' ' && disable(), { signal, capture: true });
    window.addEventListener('blur', disable, { signal });
    viewport.addEventListener('mousedown', handleMouseDown, { signal, capture: true });
    return () => {
      listeners.abort();
      stop?.();
    };
  }, [store, viewport]);

  if (!isEnabled && !isGrabbing) return null;
  return (
    // biome-ignore lint/a11y: a pane that keeps the elements from the pointer; the wheel and the scroll bars do the same
    <div
      className={classNames('element-grab-blocker', { grab: isEnabled, grabbing: isGrabbing })}
      onClick={(event) => event.stopPropagation()}
    />
  );
}
