import { SECOND } from '#common/utils/timeUtil.ts';

/** A page that is out of sight plays no transitions. */
const SHEET_SLIDE_TIMEOUT = SECOND;

/** Waits for the slide that has just begun; with reduced motion there is none. Returns the cancel. */
export function afterSheetSlide(sheet: HTMLElement, callback: () => void) {
  let isWaiting = true;
  const timeout = setTimeout(finish, SHEET_SLIDE_TIMEOUT);

  function cancel() {
    isWaiting = false;
    clearTimeout(timeout);
  }

  function finish() {
    if (!isWaiting) return;
    cancel();
    callback();
  }

  void Promise.allSettled(sheet.getAnimations?.().map((slide) => slide.finished) ?? []).then(finish);
  return cancel;
}
