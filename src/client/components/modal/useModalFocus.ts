import { type RefObject, useEffect, useState } from 'react';
import { focusFirstOf } from '../../utils/dom/tabbableElements.ts';

const openModals: HTMLElement[] = [];
const openersByModal = new WeakMap<Element, HTMLElement[]>();

/**
 * Where the focus may go back to, best first: the modal that opened this one can be gone by then. An edge of the board would
 * lead on to a card.
 */
function getOpeners(): HTMLElement[] {
  const focused = document.activeElement;
  if (!(focused instanceof HTMLElement) || focused.matches('.BoardEdge')) return [];
  const parentModal = focused.closest('.FullScreenModal');
  return [focused, ...((parentModal && openersByModal.get(parentModal)) ?? [])];
}

/** Also true once the control that had the focus is gone, which leaves the keys to the page. */
export const isModalHoldingFocus = () => openModals.length > 0;

const getLayer = (frame: HTMLElement) => Number(getComputedStyle(frame).zIndex) || 0;

/** The last modal to open, unless an earlier one lies on a higher layer. */
const getTopmostModal = () => openModals.toSorted((first, second) => getLayer(first) - getLayer(second)).at(-1);

function holdFocus(frame: HTMLElement, openers: HTMLElement[]) {
  function pullFocusIn() {
    if (getTopmostModal() !== frame || frame.contains(document.activeElement)) return;
    frame.querySelector<HTMLElement>('.Modal')?.focus();
  }

  openModals.push(frame);
  openersByModal.set(frame, openers);
  pullFocusIn();
  document.addEventListener('focusin', pullFocusIn);

  return () => {
    document.removeEventListener('focusin', pullFocusIn);
    openModals.splice(openModals.indexOf(frame), 1);
    const focused = document.activeElement;
    if (focused === document.body || frame.contains(focused)) focusFirstOf(openers);
  };
}

/** Keeps the focus inside the topmost modal and gives it back afterwards. */
export function useModalFocus(frameRef: RefObject<HTMLElement | null>, isActive: boolean) {
  // The openers are read while drawing, before a field of the modal takes the focus.
  const [openers] = useState(getOpeners);

  useEffect(
    () => (isActive && frameRef.current ? holdFocus(frameRef.current, openers) : undefined),
    [frameRef, isActive, openers],
  );
}
