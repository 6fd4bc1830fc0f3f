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

const isApart = (box: DOMRect, { left, right, top, bottom }: NonNullable<ReturnType<typeof getWritingPlace>>) =>
  box.right < left || right < box.left || box.bottom <= top || bottom <= box.top;

/** As far below the board's upper edge as the notice is high, so that a low one and a high one do not meet there. */
function getUpperTop(notice: HTMLElement, { bottom, height }: DOMRect) {
  const boardTop = document.getElementById('canvas-viewport')?.getBoundingClientRect().top ?? 0;
  const heightInPile = (notice.parentElement?.getBoundingClientRect().bottom ?? bottom) - bottom;
  return boardTop + height + heightInPile;
}

/** The `ref` of a notice that comes by itself. Where it would lie on what somebody writes, it stands at the other edge. */
export function giveWay(notice: HTMLElement | null) {
  if (!notice) return;
  const listening = new AbortController();
  let shift = 0;

  const update = () => {
    const place = getWritingPlace();
    const { x, y, width, height } = notice.getBoundingClientRect();
    const own = new DOMRect(x, y - shift, width, height);
    const isFree = (by: number) => !place || isApart(new DOMRect(x, own.y + by, width, height), place);
    // It stays where it has gone for as long as the text is edited there: each line would send it to and fro.
    const choices = place ? [shift, 0, getUpperTop(notice, own) - own.y] : [0];
    shift = choices.find(isFree) ?? shift;
    notice.style.setProperty('transform', shift ? `translateY(${shift}px)` : null);
  };
  update();
  // The first tells of each letter, too.
  for (const type of ['selectionchange', 'focusin', 'focusout', 'scroll'])
    document.addEventListener(type, update, { capture: true, signal: listening.signal });
  return () => listening.abort();
}
