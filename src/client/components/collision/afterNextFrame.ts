/** Calls back once the next frame has been laid out, and so measured. Answers the function that calls it off. */
export function afterNextFrame(callback: () => void) {
  let isCancelled = false;
  const requestFrame = globalThis.requestAnimationFrame ?? setTimeout;
  requestFrame(() => setTimeout(() => isCancelled || callback()));
  return () => {
    isCancelled = true;
  };
}
