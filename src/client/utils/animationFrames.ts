/** Runs at most once per frame, with the arguments of the latest call. */
export function rafThrottle<Args extends unknown[]>(run: (...args: Args) => void) {
  let frame: number | undefined;
  let latestArgs: Args;

  const throttled = (...args: Args) => {
    latestArgs = args;
    frame ??= requestAnimationFrame(() => {
      frame = undefined;
      run(...latestArgs);
    });
  };
  throttled.cancel = () => {
    if (frame !== undefined) cancelAnimationFrame(frame);
    frame = undefined;
  };
  return throttled;
}

export const requestPromisedAnimationFrame = <T>(compute: () => T): Promise<T> =>
  new Promise((resolve) => requestAnimationFrame(resolve)).then(() => compute());

/** Runs after the next frame has been painted. Returns the function that cancels it. */
export function requestSecondAnimationFrame(run: FrameRequestCallback): () => void {
  let frame = requestAnimationFrame(() => {
    frame = requestAnimationFrame(run);
  });
  return () => cancelAnimationFrame(frame);
}

/** Runs two frames after the last call of a burst, with that call's arguments. */
export function animationFrameDebounce<Args extends unknown[]>(run: (...args: Args) => void) {
  let cancelPending: (() => void) | undefined;
  return (...args: Args) => {
    cancelPending?.();
    cancelPending = requestSecondAnimationFrame(() => run(...args));
  };
}
