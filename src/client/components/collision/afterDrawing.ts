import { getPendingViews } from '../../routing/pendingViews.ts';

/**
 * Calls back once the next frame has been laid out, and so measured, together with all that had to load its code first.
 * Answers the function that calls it off.
 */
export function afterDrawing(callback: () => void) {
  let isCancelled = false;
  const requestFrame = globalThis.requestAnimationFrame ?? setTimeout;

  const waitForFrame = () =>
    requestFrame(() =>
      setTimeout(() => {
        if (isCancelled) return;
        const pending = getPendingViews();
        if (pending) void pending.then(waitForFrame);
        else callback();
      }),
    );

  waitForFrame();
  return () => {
    isCancelled = true;
  };
}
