import { clamp } from 'es-toolkit';
import { getEditorDomElementId } from '#client/element/utils/elementUtil.ts';
import { getDomElementId } from '#client/utils/dom/domUtil.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';

const SCROLL_PADDING = 50;
const TOUCH_POINT_OFFSET = 100;

type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

type ScrollRequest = {
  /** In the content coordinates of what scrolls. */
  elementRect: Box;
  /** In the window. */
  touchPoint?: Point;
  /** How much of the window's bottom the keyboard, the toolbar or a sheet covers. */
  coveredHeight: number;
};

export const getContentDomElement = (elementId: string) =>
  document.getElementById(getEditorDomElementId(elementId)) ?? document.getElementById(getDomElementId(elementId));

export const getAvailableHeight = (area: Box, coveredHeight: number) =>
  Math.min(area.height, window.innerHeight - area.top - coveredHeight);

function getTargetScrollLeft(scrollLeft: number, area: Box, { elementRect, touchPoint }: ScrollRequest) {
  const { left, width } = elementRect;
  if (width < area.width) return left - (area.width - width) / 2;
  if (!touchPoint) return left - SCROLL_PADDING;
  return Math.min(scrollLeft + touchPoint.x - TOUCH_POINT_OFFSET, left + width - area.width + SCROLL_PADDING);
}

function getTargetScrollTop(scrollTop: number, area: Box, { elementRect, touchPoint, coveredHeight }: ScrollRequest) {
  const { top, height } = elementRect;
  const available = getAvailableHeight(area, coveredHeight);
  if (height < available) return top - (available - height) / 2;
  return touchPoint ? scrollTop + touchPoint.y - area.top - available / 2 : top - SCROLL_PADDING;
}

/** Centres an element in the part that is not covered. Of one too large for that, the touched place is shown. */
export function getTargetScrollToElement(scrollable: Element, request: ScrollRequest) {
  const area = scrollable.getBoundingClientRect();
  const { scrollLeft, scrollTop, scrollWidth, scrollHeight } = scrollable;
  return {
    left: clamp(getTargetScrollLeft(scrollLeft, area, request), 0, Math.max(0, scrollWidth - area.width)),
    top: clamp(getTargetScrollTop(scrollTop, area, request), 0, Math.max(0, scrollHeight - area.height)),
  };
}
