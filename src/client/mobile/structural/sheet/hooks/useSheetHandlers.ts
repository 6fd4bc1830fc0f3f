import { useEffect, useEffectEvent } from 'react';
import { useAppStore } from '#client/store/storeHooks.ts';
import { isDraggingSelector } from '#client/utils/dnd/draggingSelector.ts';
import {
  getNewSheetHeight,
  type SheetDragState,
  setContentHeightToMax,
  setSheetHeight,
} from '../utils/sheetHeightUtils.ts';
import { isMoveScroll } from '../utils/sheetScrollUtils.ts';
import { getNewActiveSnapPoint, getSnapPointTopValue } from '../utils/snapPointUtils.ts';
import type { SheetProps } from './useSheet.ts';

/** Up to this many pixels a touch is still a tap. */
const DRAG_THRESHOLD = 6;
/** A finger that has rested for this many milliseconds throws nothing. */
const REST_TIME = 100;
const LATEST_MOVE_WEIGHT = 0.6;
const KEEPS_ITS_TOUCHES = 'input[type="range"], [role="slider"], [data-sheet-no-drag]';

type SheetTouch = SheetDragState & { target: Element; startX: number; startY: number; time: number; isDrag: boolean };

function follow(touch: SheetTouch, y: number, time: number) {
  const speed = (touch.currentY - y) / Math.max(1, time - touch.time);
  touch.velocity += LATEST_MOVE_WEIGHT * (speed - touch.velocity);
  touch.currentY = y;
  touch.time = time;
}

/** Lets a finger drag the sheet. The listeners are native: React's own are passive, and cannot hold off a scroll. */
export function useSheetHandlers(props: SheetProps, snapPoints: readonly number[], settle: () => void) {
  const { sheetRef, sheetContentRef, isSheetOpen } = props;
  const store = useAppStore();
  const getTopLimit = useEffectEvent(() => getSnapPointTopValue(snapPoints.at(-1) ?? 1));

  const release = useEffectEvent((drag?: SheetDragState) => {
    const snapPoint = drag ? getNewActiveSnapPoint(drag, snapPoints) : props.activeSnapPoint;
    if (snapPoint === 0) props.dispatchCloseSheet();
    else props.dispatchUpdateActiveSnapPoint(snapPoint);
    settle();
  });

  useEffect(() => {
    const sheet = sheetRef.current;
    if (!sheet || !isSheetOpen) return undefined;
    let touch: SheetTouch | undefined;

    const handleStart = ({ touches, target, timeStamp }: TouchEvent) => {
      const finger = touches[0];
      if (touch?.isDrag) return;
      touch = undefined;
      if (!finger || touches.length > 1 || !(target instanceof Element) || target.closest(KEEPS_ITS_TOUCHES)) return;
      const start = { startX: finger.clientX, startY: finger.clientY, currentY: finger.clientY, time: timeStamp };
      touch = { ...start, target, sheetTouchOffset: 0, velocity: 0, isDrag: false };
    };

    const isMeantForSheet = ({ target, velocity }: SheetTouch, sideways: number, upOrDown: number) =>
      upOrDown > sideways &&
      !isDraggingSelector(store.getState()) &&
      !isMoveScroll(target, velocity, sheetContentRef.current);

    const beginDrag = (drag: SheetTouch) => {
      drag.isDrag = true;
      drag.sheetTouchOffset = drag.currentY - sheet.getBoundingClientRect().top;
      setContentHeightToMax(sheetContentRef.current);
    };

    const handleMove = (event: TouchEvent) => {
      const finger = event.touches[0];
      if (!touch || !finger) return;
      follow(touch, finger.clientY, event.timeStamp);

      if (!touch.isDrag) {
        const sideways = Math.abs(finger.clientX - touch.startX);
        const upOrDown = Math.abs(finger.clientY - touch.startY);
        if (Math.max(sideways, upOrDown) < DRAG_THRESHOLD) return;
        if (event.defaultPrevented || !isMeantForSheet(touch, sideways, upOrDown)) {
          touch = undefined;
          return;
        }
        beginDrag(touch);
      }
      if (event.cancelable) event.preventDefault();
      sheet.classList.remove('sheet-transition');
      setSheetHeight(sheet, getNewSheetHeight(touch, getTopLimit()));
    };

    const handleEnd = ({ type, timeStamp }: TouchEvent) => {
      const ended = touch;
      touch = undefined;
      if (!ended?.isDrag) return;
      if (timeStamp - ended.time > REST_TIME) ended.velocity = 0;
      release(type === 'touchcancel' ? undefined : ended);
    };

    const listeners = new AbortController();
    const { signal } = listeners;
    sheet.addEventListener('touchstart', handleStart, { signal, passive: true });
    sheet.addEventListener('touchmove', handleMove, { signal, passive: false });
    sheet.addEventListener('touchend', handleEnd, { signal });
    sheet.addEventListener('touchcancel', handleEnd, { signal });
    return () => listeners.abort();
  }, [sheetRef, sheetContentRef, isSheetOpen, store]);
}
