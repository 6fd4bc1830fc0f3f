import { animateScroll } from '#client/utils/animation/animateScrollIntoView.ts';
import { getVirtualKeyboardHeight } from '#client/utils/keyboard/virtualKeyboardHeight.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { applyScrollExcessPadding } from './scrollExcessUtils.ts';
import { getAvailableHeight, getContentDomElement, getTargetScrollToElement } from './scrollToElementUtils.ts';

/** An element too large to be shown whole counts as in sight when the touched line is. */
function isInSight(box: DOMRect, area: DOMRect, availableHeight: number, touchPoint?: Point) {
  const bottom = area.top + availableHeight;
  const fitsAcross = box.width >= area.width ? Boolean(touchPoint) : box.left >= area.left && box.right <= area.right;
  if (box.height < availableHeight) return fitsAcross && box.top >= area.top && box.bottom <= bottom;
  return fitsAcross && (touchPoint ? touchPoint.y < bottom : box.top < bottom);
}

/** Scrolls an element out from under whatever covers the window's bottom. Answers the function that stops that. */
export function revealElement(elementId: string, coveredHeight: number, touchPoint?: Point) {
  const node = getContentDomElement(elementId);
  const scrollable = node?.closest<HTMLElement>('[data-scrollable]');
  if (!node || !scrollable) return undefined;

  const [box, area] = [node.getBoundingClientRect(), scrollable.getBoundingClientRect()];
  const availableHeight = getAvailableHeight(area, coveredHeight);
  // A sheet makes room for the keyboard by itself, but not for another sheet.
  if (!scrollable.closest('.Sheet') || getVirtualKeyboardHeight() === 0) {
    applyScrollExcessPadding(scrollable, area.height - availableHeight);
  }
  if (isInSight(box, area, availableHeight, touchPoint)) return undefined;

  const { scrollLeft, scrollTop } = scrollable;
  const elementRect = new DOMRect(box.x - area.x + scrollLeft, box.y - area.y + scrollTop, box.width, box.height);
  const { left, top } = getTargetScrollToElement(scrollable, { elementRect, touchPoint, coveredHeight });
  return animateScroll({
    scrollableParent: scrollable,
    fromScrollLeft: scrollLeft,
    fromScrollTop: scrollTop,
    toScrollLeft: left,
    toScrollTop: top,
  });
}
