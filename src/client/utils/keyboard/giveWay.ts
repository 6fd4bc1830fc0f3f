import { getSelectionRect } from '../dom/getSelectionRect.ts';
import { isInTextField } from './keyBindings.ts';

/** The line with the caret, since a paragraph can be longer than the window, or else the field that holds it. */
function getWritingPlace() {
  const field = document.activeElement;
  if (!field || !isInTextField(field)) return undefined;
  const { left, right, top, bottom } = field.getBoundingClientRect();
  const line = field instanceof HTMLElement && field.isContentEditable ? getSelectionRect() : null;
  return { left, right, top: line?.top ?? top, bottom: line?.bottom ?? bottom };
}

function covers(notice: Element, place: NonNullable<ReturnType<typeof getWritingPlace>>) {
  const { left, right, top, bottom } = notice.getBoundingClientRect();
  const isBeside = right < place.left || place.right < left;
  return !isBeside && top < place.bottom && place.top < bottom;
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
