import { useEffect, useState } from 'react';

/** The value as it was when the pointer went down, until it is up again: what it is about to click must not move away. */
export function useHeldDuringPress<Value>(value: Value): Value {
  const [isPressed, setIsPressed] = useState(false);
  const [shown, setShown] = useState(value);
  if (!isPressed && shown !== value) setShown(value);

  useEffect(() => {
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    // The press ends with the next task, since the click still follows within this one.
    const release = () => setTimeout(() => setIsPressed(false));
    window.addEventListener('pointerdown', () => setIsPressed(true), options);
    for (const type of ['pointerup', 'pointercancel']) window.addEventListener(type, release, options);
    return () => listening.abort();
  }, []);

  return isPressed ? shown : value;
}
