import { isInTextField } from './keyBindings.ts';

/** The paragraph, cell or field that holds the caret. */
function getWritingPlace() {
  const field = document.activeElement;
  if (!field || !isInTextField(field)) return undefined;
  const node = getSelection()?.focusNode;
  const paragraph = node instanceof Element ? node : node?.parentElement;
  return paragraph && field.contains(paragraph) ? paragraph : field;
}

function covers(notice: Element, place: Element) {
  const [first, second] = [notice, place].map((node) => node.getBoundingClientRect());
  const isBeside = first.right < second.left || second.right < first.left;
  return !isBeside && first.top < second.bottom && second.top < first.bottom;
}

/** The `ref` of a notice that comes by itself: it is out of sight while it would lie on what somebody writes. */
export function giveWay(notice: HTMLElement | null) {
  if (!notice) return;
  const listening = new AbortController();
  function update() {
    const place = getWritingPlace();
    notice?.style.setProperty('visibility', place && covers(notice, place) ? 'hidden' : null);
  }
  update();
  // The first tells of each letter, too.
  for (const type of ['selectionchange', 'focusin', 'focusout', 'scroll'])
    document.addEventListener(type, update, { capture: true, signal: listening.signal });
  return () => listening.abort();
}
