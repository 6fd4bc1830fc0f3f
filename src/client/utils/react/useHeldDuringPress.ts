import { useEffect, useState } from 'react';

/** After a finger has lifted, the focus moves and the click comes only in later tasks, or there is none. */
const LONGEST_WAIT_FOR_CLICK = 500;

/** The value as it was when the pointer went down, until it is up again: what it is about to click must not move away. */
export function useHeldDuringPress<Value>(value: Value): Value {
  const [isPressed, setIsPressed] = useState(false);
  const [shown, setShown] = useState(value);
  if (!isPressed && shown !== value) setShown(value);

  useEffect(() => {
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    let timer: ReturnType<typeof setTimeout> | undefined;
    const release = (delay = 0) => {
      clearTimeout(timer);
      timer = setTimeout(() => setIsPressed(false), delay);
    };
    const press = () => {
      clearTimeout(timer);
      setIsPressed(true);
    };
    // A mouse's click follows within the same task.
    const lift = ({ pointerType }: PointerEvent) => release(pointerType === 'mouse' ? 0 : LONGEST_WAIT_FOR_CLICK);
    window.addEventListener('pointerdown', press, options);
    window.addEventListener('pointerup', lift, options);
    for (const type of ['click', 'pointercancel']) window.addEventListener(type, () => release(), options);
    return () => {
      clearTimeout(timer);
      listening.abort();
    };
  }, []);

  return isPressed ? shown : value;
}
