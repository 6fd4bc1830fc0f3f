import { useEffect, useRef, useState } from 'react';

/** Turns true at once but false late, so that a busy indicator does not flash. */
export function useStalledBoolean(value: unknown, minimumTime = 1000, extraDelay = 0): boolean {
  const isOn = Boolean(value);
  const [isHeld, setIsHeld] = useState(isOn);
  const turnedOnAt = useRef(0);

  useEffect(() => {
    if (!isOn) return;
    turnedOnAt.current = Date.now();
    setIsHeld(true);
  }, [isOn]);

  useEffect(() => {
    if (isOn) return;
    const remaining = Math.max(0, turnedOnAt.current + minimumTime - Date.now());
    const timer = setTimeout(() => setIsHeld(false), remaining + extraDelay);
    return () => clearTimeout(timer);
  }, [isOn, minimumTime, extraDelay]);

  return isOn || isHeld;
}
