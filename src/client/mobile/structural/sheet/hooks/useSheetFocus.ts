import { type KeyboardEvent, useEffect, useEffectEvent, useState } from 'react';
import { focusFirstOf, getTabbableElements } from '#client/utils/dom/tabbableElements.ts';
import type { SheetProps } from './useSheet.ts';

/** Focusing one of these would bring up the on-screen keyboard. */
const TEXT_FIELDS = 'input, textarea, [contenteditable]';

/**
 * The sheet takes the focus, keeps the Tab key to itself and gives the focus back. One that is used together with the
 * toolbar does not. Returns its handler of keys.
 */
export function useSheetFocus({ sheetRef, isSheetOpen, showToolbar }: SheetProps) {
  // The opener is read while drawing, before a field of the sheet takes the focus.
  const [opener] = useState(() => document.activeElement);
  const isAlone = useEffectEvent(() => !showToolbar);

  useEffect(() => {
    const sheet = sheetRef.current;
    if (!isSheetOpen || !sheet || !isAlone()) return undefined;
    if (!sheet.contains(document.activeElement)) sheet.focus({ preventScroll: true });

    return () => {
      const isFocusFree = document.activeElement === document.body || sheet.contains(document.activeElement);
      if (isFocusFree && opener instanceof HTMLElement && !opener.matches(TEXT_FIELDS)) {
        opener.focus({ preventScroll: true });
      }
    };
  }, [sheetRef, isSheetOpen, opener]);

  return function wrapTab(event: KeyboardEvent) {
    if (event.key !== 'Tab' || event.defaultPrevented || showToolbar) return;
    const stops = getTabbableElements(sheetRef.current).filter((stop) => stop.checkVisibility?.() ?? true);
    if (event.shiftKey) stops.reverse();
    if (event.target !== stops.at(-1) && event.target !== sheetRef.current) return;
    event.preventDefault();
    focusFirstOf(stops);
  };
}
