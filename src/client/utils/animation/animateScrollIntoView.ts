import type { Margins, Rect } from '#common/maths/geometry/geometryTypes.ts';
import { addMargins } from '#common/maths/geometry/rect/rectTransformationUtils.ts';
import { getScrollIntoViewOffsets, getScrollViewportRect, type ViewportOptions } from '../dom/scroll.ts';

const SCROLLING_CLASS = 'is-scrolling';
const DEFAULT_INTERPOLATION_FACTOR = 0.3;

type ScrollAnimation = {
  scrollableParent: HTMLElement;
  fromScrollLeft: number;
  toScrollLeft: number;
  fromScrollTop: number;
  toScrollTop: number;
  /** The share of the remaining distance that each frame covers. */
  interpolationFactor?: number;
  /** Whether the user's own scroll, by a key or the wheel, puts an end to this one. */
  givesWay?: boolean;
};

/** Returns the function that stops the scroll where it is; `onAnimationEnd` then does not run. */
export function animateScroll(animation: ScrollAnimation & { onAnimationEnd?: () => void }): () => void {
  const { scrollableParent: element, toScrollLeft, toScrollTop } = animation;
  const factor = animation.interpolationFactor ?? DEFAULT_INTERPOLATION_FACTOR;
  // The position is kept unrounded: rounded steps would never cover the last pixels.
  let { fromScrollLeft: left, fromScrollTop: top } = animation;
  let frame: number | undefined = requestAnimationFrame(step);
  element.classList.add(SCROLLING_CLASS);

  function stop() {
    if (frame === undefined) return;
    cancelAnimationFrame(frame);
    frame = undefined;
    element.classList.remove(SCROLLING_CLASS);
  }

  function step() {
    if (animation.givesWay && Math.abs(element.scrollTop - top) > 1) return stop();
    const isFar = Math.abs(toScrollLeft - left) >= 1 || Math.abs(toScrollTop - top) >= 1;
    left += factor * (toScrollLeft - left);
    top += factor * (toScrollTop - top);
    element.scrollLeft = isFar ? Math.round(left) : toScrollLeft;
    element.scrollTop = isFar ? Math.round(top) : toScrollTop;
    if (isFar) {
      frame = requestAnimationFrame(step);
      return;
    }
    stop();
    animation.onAnimationEnd?.();
  }

  return stop;
}

export const animateScrollPromise = (animation: ScrollAnimation) =>
  new Promise<void>((resolve) => animateScroll({ ...animation, onAnimationEnd: resolve }));

type ScrollIntoView = Pick<ScrollAnimation, 'scrollableParent' | 'interpolationFactor' | 'givesWay'> & {
  /** In the content coordinates of the scrollable element. */
  targetRect: Pick<Rect, keyof Margins>;
  /** In a small viewport they share the room beside the target. */
  margins?: Partial<Margins>;
  viewportOptions?: ViewportOptions;
  /** Not called when the target is in view already. */
  onAnimationEnd?: () => void;
};

const getShare = (room: number, wanted: number) => (wanted > room ? Math.max(0, room) / wanted : 1);

function fitMargins({ top = 0, right = 0, bottom = 0, left = 0 }: Partial<Margins>, view: Rect, target: Margins) {
  const x = getShare(view.width - (target.right - target.left), left + right);
  const y = getShare(view.height - (target.bottom - target.top), top + bottom);
  return { top: top * y, right: right * x, bottom: bottom * y, left: left * x };
}

/** Scrolls just far enough. Returns nothing when the target is in view already. */
export function animateScrollIntoView({ targetRect, margins = {}, viewportOptions, ...animation }: ScrollIntoView) {
  const view = getScrollViewportRect(animation.scrollableParent, viewportOptions);
  const target = addMargins(fitMargins(margins, view, targetRect), targetRect);
  const offsets = getScrollIntoViewOffsets(animation.scrollableParent, target, viewportOptions);
  if (!offsets) return undefined;

  return animateScroll({
    ...animation,
    fromScrollLeft: animation.scrollableParent.scrollLeft,
    fromScrollTop: animation.scrollableParent.scrollTop,
    toScrollLeft: offsets.scrollLeft,
    toScrollTop: offsets.scrollTop,
  });
}
