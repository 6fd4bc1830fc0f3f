import { useEffect, useEffectEvent, useReducer, useRef } from 'react';
import { afterSheetSlide } from '../utils/afterSheetSlide.ts';
import {
  getSheetHeightAdjustedForClose,
  setContentHeightToMax,
  setContentHeightToVisibleSpace,
  setSheetHeight,
} from '../utils/sheetHeightUtils.ts';
import type { SheetProps } from './useSheet.ts';

/** Slides the sheet to its snap point, or away. Returns the function that sends it back there after a drag. */
export function useSheetPosition(props: SheetProps, onClosed: () => void) {
  const { sheetRef, sheetContentRef, sheetId, isSheetOpen, activeSnapPoint } = props;
  const [settleCount, settle] = useReducer((count: number) => count + 1, 0);
  const hasOpened = useRef(false);

  const handleCloseStart = useEffectEvent(() => {
    hasOpened.current = false;
    props.onCloseTransitionStart?.();
  });

  const handleSlideEnd = useEffectEvent((sheet: HTMLElement) => {
    if (!isSheetOpen) return onClosed();
    if (activeSnapPoint === 0) return;
    setContentHeightToVisibleSpace(sheetId, sheet, sheetContentRef.current, activeSnapPoint);
    if (!hasOpened.current) props.onOpenTransitionEnd?.();
    hasOpened.current = true;
  });

  useEffect(() => {
    if (!isSheetOpen) handleCloseStart();
  }, [isSheetOpen]);

  useEffect(() => {
    const sheet = sheetRef.current;
    if (!sheet) return undefined;

    const height = getSheetHeightAdjustedForClose(activeSnapPoint);
    const isRising = window.innerHeight - sheet.getBoundingClientRect().top < height;
    if (isRising) setContentHeightToMax(sheetContentRef.current);
    sheet.classList.add('sheet-transition');
    sheet.classList.toggle('sheet-covers-screen', height === window.innerHeight);
    if (height > 0) sheet.style.setProperty('--sheet-height', `${height}px`);
    setSheetHeight(sheet, height);

    return afterSheetSlide(sheet, () => {
      // A finger that has caught the sheet takes the class away.
      if (isSheetOpen && !sheet.classList.contains('sheet-transition')) return;
      sheet.classList.remove('sheet-transition');
      handleSlideEnd(sheet);
    });
  }, [sheetRef, sheetContentRef, isSheetOpen, activeSnapPoint, settleCount]);

  useEffect(() => {
    window.addEventListener('resize', settle);
    return () => window.removeEventListener('resize', settle);
  }, []);

  return settle;
}
