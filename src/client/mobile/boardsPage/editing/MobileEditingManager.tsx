import { useEffect, useRef } from 'react';
import {
  getCurrentlyEditingEditorKey,
  getCurrentlyEditingId,
} from '#client/element/editing/currentlyEditingSelector.ts';
import { getSelectedElementIds } from '#client/element/selection/selectedElementsSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { holdFocus } from '#client/utils/dom/touchScreenFocusUtils.ts';
import { useVirtualKeyboardHeight } from '#client/utils/keyboard/virtualKeyboardHeight.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getIsSheetOpen, getSheetsState } from '../../structural/sheet/sheetSelectors.ts';
import { type SheetState, SheetType } from '../../structural/sheet/sheetTypes.ts';
import { getSnapPointSheetHeight } from '../../structural/sheet/utils/sheetHeightUtils.ts';
import { revealCaret } from './revealCaret.ts';
import { revealElement } from './revealElement.ts';
import { animateScrollToResetScrollExcessPadding } from './scrollExcessUtils.ts';
import { getContentDomElement } from './scrollToElementUtils.ts';

/** How long a new element whose view is still being loaded, or a sheet that slides, is waited for, in milliseconds. */
const DRAWING_TIME = 1500;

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

function getCoveredHeight(keyboardHeight: number, snapPoint: number) {
  const toolbarHeight = document.getElementById('toolbar')?.offsetHeight ?? 0;
  return Math.max(keyboardHeight + toolbarHeight, getSnapPointSheetHeight(snapPoint));
}

/** A sheet that opens is drawn below the window before its slide begins. */
function isInSlidingSheet(node?: Element | null) {
  const sheet = node?.closest('.Sheet');
  return !!sheet && (sheet.matches('.sheet-transition') || sheet.getBoundingClientRect().top >= window.innerHeight);
}

/** A text grows under the toolbar as it is written. */
function useCaretInSight(isEditing: boolean, isInDocument: boolean, keyboardHeight: number, snapPoint: number) {
  useEffect(() => {
    if (!isEditing) return;
    let frame = 0;
    function follow() {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => revealCaret(getCoveredHeight(keyboardHeight, snapPoint)));
    }
    // What rises over a document may cover the caret. An element on the board is scrolled to as a whole.
    if (isInDocument) follow();
    document.addEventListener('selectionchange', follow);
    return () => {
      cancelAnimationFrame(frame);
      document.removeEventListener('selectionchange', follow);
    };
  }, [isEditing, isInDocument, keyboardHeight, snapPoint]);
}

/** Keeps the element in hand clear of the keyboard, the toolbar and the sheets of its tools. */
export function MobileEditingManager() {
  const elementId = useAppSelector(getElementIdToReveal);
  const editorKey = useAppSelector(getCurrentlyEditingEditorKey);
  const isEditing = Boolean(editorKey);
  const isEditingNote = editorKey === ElementType.CARD_TYPE;
  const snapPoint = useAppSelector(getToolSheetSnapPoint);
  const keyboardHeight = useVirtualKeyboardHeight();
  const touchPoint = useLastTouchPoint();
  useCaretInSight(isEditing, !elementId, keyboardHeight, snapPoint);

  // The editor may still be loading, and will come too late to raise the keyboard.
  useEffect(() => {
    if (isEditingNote && document.activeElement === document.body) holdFocus();
  }, [isEditingNote]);

  useEffect(() => {
    if (!elementId) return animateScrollToResetScrollExcessPadding();

    let stopScrolling: (() => void) | undefined;
    const latest = performance.now() + DRAWING_TIME;
    // By the next frame the toolbar has its height, and as a rule a new element is drawn.
    let frame = requestAnimationFrame(function reveal(now) {
      const node = getContentDomElement(elementId);
      const isSliding = isInSlidingSheet(node);
      // The keyboard raises the inbox, which takes the element away from under that point.
      if (isSliding) touchPoint.current = undefined;
      if ((!node || isSliding) && now < latest) {
        frame = requestAnimationFrame(reveal);
        return;
      }
      const coveredHeight = getCoveredHeight(keyboardHeight, snapPoint);
      stopScrolling = revealElement(elementId, coveredHeight, touchPoint.current);
      // A scroll takes the element away from under that point.
      if (stopScrolling) touchPoint.current = undefined;
      // Of a long text, the beginning may be in sight while the keyboard rises over the line that is written.
      else if (isEditing) revealCaret(coveredHeight);
    });
    return () => {
      cancelAnimationFrame(frame);
      stopScrolling?.();
    };
  }, [elementId, isEditing, snapPoint, keyboardHeight, touchPoint]);

  return null;
}
