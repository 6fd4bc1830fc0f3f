import { SECOND } from '#common/utils/timeUtil.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { getParentScrollableSection } from '../../utils/dom/scrollableParents.ts';

/** In milliseconds. A list that opens for its new element is drawn by then. */
const DRAWING_TIME = 2 * SECOND;

/** Scrolls a list until the element stands at its head, or the list at its end. */
export function revealInListOnceDrawn(elementId: string) {
  const deadline = performance.now() + DRAWING_TIME;

  function reveal() {
    const node = document.getElementById(getDomElementId(elementId));
    const list = node && getParentScrollableSection(node);
    if (list) list.scrollTop += node.getBoundingClientRect().top - list.getBoundingClientRect().top;
    else if (performance.now() < deadline) requestAnimationFrame(reveal);
  }
  reveal();
}
