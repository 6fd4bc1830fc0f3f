import { difference, getPoint } from '#common/maths/geometry/point.ts';
import {
  getMarqueeSelection,
  getSelectionMarqueeDimensions,
  type MarqueeRect,
  type MarqueeStart,
} from '../canvas/selection/selectionMarqueeUtils.ts';
import { trackMarquee } from '../canvas/selection/trackMarquee.ts';
import { getSelectedElementIdSet } from '../element/selection/selectedElementsSelector.ts';
import { changeSelectionTo } from '../element/selection/selectionActions.ts';
import { getEventSelectionMode } from '../element/selection/selectionUtils.ts';
import { getParentScrollableSection } from '../utils/dom/scrollableParents.ts';

/** Beside, between or below the children, and not on a scroll bar. */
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

/** For a list that scrolls by itself, beside the canvas. Returns the function that ends the marquee. */
export function startListMarquee(list: HTMLElement, { press, store, setActive, draw }: MarqueeStart) {
  const viewport = getParentScrollableSection(list);
  if (!viewport || !isOnEmptyList(press, list)) return undefined;

  const mode = getEventSelectionMode(press);
  const selectedBefore = getSelectedElementIdSet(store.getState());
  const anchor = difference(list.getBoundingClientRect(), getPoint(press.clientX, press.clientY));

  return trackMarquee({
    press,
    viewport,
    onStart: () => setActive(true),
    onEnd: () => setActive(false),
    onMove(pointer) {
      const { x, y } = difference(list.getBoundingClientRect(), pointer);
      // A rectangle that reached below the list would give it room to scroll for ever.
      const rect = getSelectionMarqueeDimensions(anchor, { x, y: Math.min(y, list.offsetHeight) }, list.offsetWidth);
      const hitIds = getHitIds(list, rect);

      draw(rect);
      store.dispatch(changeSelectionTo(getMarqueeSelection(mode, selectedBefore, hitIds)));
    },
  });
}
