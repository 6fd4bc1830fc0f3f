import { difference } from '#common/maths/geometry/point.ts';
import {
  getSelectionMarqueeDimensions,
  type MarqueeRect,
  type MarqueeStart,
} from '../canvas/selection/selectionMarqueeUtils.ts';
import { trackMarquee } from '../canvas/selection/trackMarquee.ts';
import { getClientPoint } from '../utils/dom/domEventUtil.ts';
import { getParentScrollableSection } from '../utils/dom/scrollableParents.ts';

/** Whether the event is beside, between or below the children, and not on a scroll bar. */
export const isOnEmptyList = ({ target }: { target: EventTarget | null }, list: Element | null) =>
  target instanceof Element &&
  target.closest('.List') === list &&
  (target.matches('.List, .ListElement') || Boolean(target.closest('.EmptyListPlaceholder')));

function getHitIds(list: HTMLElement, { left, top, width, height }: MarqueeRect) {
  const rows = [...list.querySelectorAll<HTMLElement>(':scope > .ListElement')];
  return rows.flatMap(({ offsetLeft, offsetTop, offsetWidth, offsetHeight, dataset }) => {
    const meetsAcross = offsetLeft < left + width && offsetLeft + offsetWidth > left;
    const meetsDown = offsetTop < top + height && offsetTop + offsetHeight > top;
    return meetsAcross && meetsDown ? (dataset.listElementId ?? []) : [];
  });
}

/** Starts a marquee on a list that scrolls by itself, beside the canvas. Returns the function that ends it. */
export function startListMarquee(list: HTMLElement, start: MarqueeStart) {
  const { press } = start;
  const viewport = getParentScrollableSection(list);
  if (!viewport || !isOnEmptyList(press, list)) return undefined;

  const anchor = difference(list.getBoundingClientRect(), getClientPoint(press));

  return trackMarquee({
    ...start,
    viewport,
    measure(pointer) {
      const { x, y } = difference(list.getBoundingClientRect(), pointer);
      // The rectangle ends with the list: one that reached below would give the list room to scroll for ever.
      const rect = getSelectionMarqueeDimensions(anchor, { x, y: Math.min(y, list.offsetHeight) }, list.offsetWidth);
      return { rect, hitIds: getHitIds(list, rect) };
    },
  });
}
