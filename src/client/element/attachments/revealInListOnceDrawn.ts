import { SECOND } from '#common/utils/timeUtil.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { getParentScrollableSection } from '../../utils/dom/scrollableParents.ts';

/** In milliseconds. A list that opens for its new element is drawn by then, and the element has its size. */
const DRAWING_TIME = 2 * SECOND;

/** Scrolls a list until the element stands at its head, or the list at its end, which moves while they are drawn. */
export function revealInListOnceDrawn(elementId: string) {
  const deadline = performance.now() + DRAWING_TIME;
  let revealedHeight = 0;

  function reveal() {
    const node = document.getElementById(getDomElementId(elementId));
    const list = node && getParentScrollableSection(node);
    // A view whose code has just arrived may have the list drawn anew, from its start.
    if (list && (list.scrollHeight !== revealedHeight || list.scrollTop === 0)) {
      revealedHeight = list.scrollHeight;
      list.scrollTop += node.getBoundingClientRect().top - list.getBoundingClientRect().top;
    }
    if (performance.now() < deadline) requestAnimationFrame(reveal);
  }
  reveal();
}
