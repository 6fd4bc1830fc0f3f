/*
 * Adds dots one by one, rests on the full row and starts over; each new count schedules the next.
 */
import { useEffect, useState } from 'react';

const MAX_DOTS = 3;
const STEP_MS = 160;
const REST_MS = 600;

export function EllipsisAnimation() {
  const [count, setCount] = useState(0);

  useEffect(() => {
    const isFull = count === MAX_DOTS;
    // Three dots stand after 480 ms and clear at 1080 ms.
    const timer = setTimeout(() => setCount(isFull ? 0 : count + 1), isFull ? REST_MS : STEP_MS);
    return () => clearTimeout(timer);
  }, [count]);

  return (
    <span className="EllipsisAnimation" aria-hidden="true">
      {'.'.repeat(count)}
    </span>
  );
}
