// The views on the page whose code is still loading: their content, and with it their size, is yet to come.
let count = 0;
let pending: Promise<void> | undefined;
let resolve: (() => void) | undefined;

/** Answers the function that says that the view has come, or gone. */
export function notePendingView() {
  count++;
  pending ??= new Promise((resolvePending) => {
    resolve = resolvePending;
  });
  return () => {
    count--;
    if (count > 0) return;
    pending = undefined;
    resolve?.();
  };
}

/** Resolves once no view is pending; nothing when none is now. */
export const getPendingViews = () => pending;
