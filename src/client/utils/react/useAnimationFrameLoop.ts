/*
 * Calls a step once per animation frame, with the seconds since the last one, from `start` until
 * `stop` or unmounting. The loop is built once per component and reads the step through a ref, so
 * a redraw changes the step without a restart.
 */
import { useEffect, useState } from 'react';
import { useUpdatedRef } from './useUpdatedRef.ts';

type Step = (secondsSinceLastFrame: number) => void;

function createLoop(step: Step) {
  let frame = 0;
  let lastTime = 0;

  function handleFrame(time: number) {
    // The next frame is asked for first, so that a step can stop the loop.
    frame = requestAnimationFrame(handleFrame);
    const seconds = (time - lastTime) / 1000;
    lastTime = time;
    // A frame's timestamp can lie before the `performance.now()` taken in `start`, which would
    // give a negative duration.
    if (seconds > 0) step(seconds);
  }
  const stop = () => cancelAnimationFrame(frame);
  function start() {
    // Without this a second start would leave two chains of frames running, of which `stop` could
    // reach only one.
    stop();
    lastTime = performance.now();
    frame = requestAnimationFrame(handleFrame);
  }
  return { start, stop };
}

export function useAnimationFrameLoop(step: Step) {
  const stepRef = useUpdatedRef(step);
  const [loop] = useState(() => createLoop((seconds) => stepRef.current(seconds)));
  useEffect(() => loop.stop, [loop]);
  return loop;
}
