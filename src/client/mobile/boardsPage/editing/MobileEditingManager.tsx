import { useEffect, useRef } from 'react';
import { ElementType } from '#common/elements/elementTypes.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import {
  getCurrentlyEditingEditorKey,
  getCurrentlyEditingId,
} from '../../../element/editing/currentlyEditingSelector.ts';
import { getSelectedElementIds } from '../../../element/selection/selectedElementsSelector.ts';
import { useAppSelector } from '../../../store/storeHooks.ts';
import type { RootState } from '../../../store/storeTypes.ts';
import { useVirtualKeyboardHeight } from '../../../utils/keyboard/virtualKeyboardHeight.ts';
import { getIsSheetOpen, getSheetsState } from '../../structural/sheet/sheetSelectors.ts';
import { type SheetState, SheetType } from '../../structural/sheet/sheetTypes.ts';
import { getSnapPointSheetHeight } from '../../structural/sheet/utils/sheetHeightUtils.ts';
import { revealElement } from './revealElement.ts';
import { animateScrollToResetScrollExcessPadding } from './scrollExcessUtils.ts';
import { holdFocus } from './touchScreenFocusUtils.ts';

const actsOnElement = ({ config, sheetId }: SheetState) =>
  config?.scrollToElementOnOpen ||
  sheetId === SheetType.TextStyleRichTextTool ||
  sheetId === SheetType.ElementReactionTool;

const getToolSheetSnapPoint = (state: RootState) =>
  Object.values(getSheetsState(state)).find(actsOnElement)?.activeSnapPoint ?? 0;

function getElementIdToReveal(state: RootState) {
  // A document is edited in its sheet, not at its tile on the board behind.
  if (getIsSheetOpen(SheetType.Document)(state)) return undefined;
  return (
    getCurrentlyEditingId(state) ?? (getToolSheetSnapPoint(state) ? getSelectedElementIds(state).first() : undefined)
  );
}

function useLastTouchPoint() {
  const point = useRef<Point>(undefined);

  useEffect(() => {
    function remember({ target, clientX, clientY }: PointerEvent) {
      const isOnElement = target instanceof Element && target.closest('[data-element-id]');
      point.current = isOnElement ? { x: clientX, y: clientY } : undefined;
    }
    document.addEventListener('pointerdown', remember, { capture: true });
    return () => document.removeEventListener('pointerdown', remember, { capture: true });
  }, []);

  return point;
}

/** Keeps the element in hand clear of the keyboard, the toolbar and the sheets of its tools. */
export function MobileEditingManager() {
  const elementId = useAppSelector(getElementIdToReveal);
  const isEditingNote = useAppSelector(getCurrentlyEditingEditorKey) === ElementType.CARD_TYPE;
  const snapPoint = useAppSelector(getToolSheetSnapPoint);
  const keyboardHeight = useVirtualKeyboardHeight();
  const touchPoint = useLastTouchPoint();

  // The editor may still be loading, and will come too late to raise the keyboard.
  useEffect(() => {
    if (isEditingNote && document.activeElement === document.body) holdFocus();
  }, [isEditingNote]);

  useEffect(() => {
    if (!elementId) return animateScrollToResetScrollExcessPadding();

    let stopScrolling: (() => void) | undefined;
    // By then a new element is drawn, and the toolbar has its height.
    const frame = requestAnimationFrame(() => {
      const toolbarHeight = document.getElementById('toolbar')?.offsetHeight ?? 0;
      const coveredHeight = Math.max(keyboardHeight + toolbarHeight, getSnapPointSheetHeight(snapPoint));
      stopScrolling = revealElement(elementId, coveredHeight, touchPoint.current);
      // A scroll takes the element away from under that point.
      if (stopScrolling) touchPoint.current = undefined;
    });
    return () => {
      cancelAnimationFrame(frame);
      stopScrolling?.();
    };
  }, [elementId, snapPoint, keyboardHeight, touchPoint]);

  return null;
}
