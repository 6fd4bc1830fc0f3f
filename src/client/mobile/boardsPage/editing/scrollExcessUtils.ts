import { animateScroll } from '#client/utils/animation/animateScrollIntoView.ts';
import { toCssPx } from '#client/utils/cssUtil.ts';

const RESET_INTERPOLATION_FACTOR = 0.2;

let padded: { scrollable: HTMLElement; excess: number; stopReset?: () => void } | undefined;

function clearExcess() {
  padded?.stopReset?.();
  padded?.scrollable.style.removeProperty('padding-bottom');
  padded = undefined;
}

/** Lets the area scroll past its end by that many pixels, so that what lies there can rise above the keyboard. */
export function applyScrollExcessPadding(scrollable: HTMLElement, excess: number) {
  if (padded?.scrollable === scrollable) padded.stopReset?.();
  else clearExcess();
  padded = { scrollable, excess };
  scrollable.style.paddingBottom = toCssPx(excess);
}

/** Scrolls back out of the excess before it is taken away, or the content would jump. */
export function animateScrollToResetScrollExcessPadding() {
  if (!padded) return;
  const { scrollable, excess } = padded;
  const { scrollLeft, scrollTop, scrollHeight, clientHeight } = scrollable;
  const maxScrollTop = Math.max(0, scrollHeight - clientHeight - excess);
  if (scrollTop <= maxScrollTop) return clearExcess();

  padded.stopReset?.();
  padded.stopReset = animateScroll({
    scrollableParent: scrollable,
    fromScrollLeft: scrollLeft,
    toScrollLeft: scrollLeft,
    fromScrollTop: scrollTop,
    toScrollTop: maxScrollTop,
    interpolationFactor: RESET_INTERPOLATION_FACTOR,
    onAnimationEnd: clearExcess,
  });
}
