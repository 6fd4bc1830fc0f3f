import { SECOND } from '#common/utils/timeUtil.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { getParentScrollableSection } from '../../utils/dom/scrollableParents.ts';

/** In milliseconds. A list that opens for its new element is drawn by then, and the element has its size. */
const DRAWING_TIME = 2 * SECOND;

/** Scrolls a list until the element stands at its head, or the list at its end, which moves while they are drawn. */
export function revealInListOnceDrawn(elementId: string) {
  const deadline = performance.now() + DRAWING_TIME;
  let revealedHeights = '';

  function reveal() {
    const node = document.getElementById(getDomElementId(elementId));
    const list = node && getParentScrollableSection(node);
    // The sheet in which a list opens shrinks once it has risen.
    const heights = `${list?.clientHeight} of ${list?.scrollHeight}`;
    if (list && heights !== revealedHeights) {
      revealedHeights = heights;
      list.scrollTop += node.getBoundingClientRect().top - list.getBoundingClientRect().top;
    }
    if (performance.now() < deadline) requestAnimationFrame(reveal);
  }
  reveal();
}
