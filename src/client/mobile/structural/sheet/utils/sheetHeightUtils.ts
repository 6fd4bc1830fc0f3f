import { safeAreaSingleton } from '#client/platform/safeArea/safeAreaSingleton.ts';
import { sheetConfig } from '../sheetConfig.ts';
import type { SheetType } from '../sheetTypes.ts';

export type SheetDragState = {
  /** The finger's place in the window. */
  currentY: number;
  /** From the sheet's top to the finger, as the drag began. */
  sheetTouchOffset: number;
  /** In pixels a millisecond, positive upwards. */
  velocity: number;
};

/** A closed sheet lies below the window's edge, so that its shadow is out of sight too. */
const SHEET_CLOSED_TRANSFORM_POSITION = -15;

export const getSheetSnapPointWindowHeight = () => window.innerHeight - safeAreaSingleton.getSafeArea().top;

export const getSnapPointSheetHeight = (snapPoint: number) => snapPoint * getSheetSnapPointWindowHeight();

export const getSheetHeightAdjustedForClose = (snapPoint: number) =>
  snapPoint === 0 ? SHEET_CLOSED_TRANSFORM_POSITION : getSnapPointSheetHeight(snapPoint);

export function setSheetHeight(sheet: HTMLElement, height: number) {
  const transform = `translateY(${Math.round(-height * 10) / 10}px)`;
  if (sheet.style.transform !== transform) sheet.style.transform = transform;
}

/** Above the limit the sheet follows the finger at half its speed. */
export function getNewSheetHeight({ currentY, sheetTouchOffset }: SheetDragState, topLimit: number) {
  const top = currentY - sheetTouchOffset;
  return window.innerHeight - Math.max(0, top < topLimit ? (top + topLimit) / 2 : top);
}

export function setContentHeightToMax(content: HTMLElement | null) {
  if (content) content.style.height = '100%';
}

/** The sheet is as high as the window: its content is cut to what shows, or its end would be out of reach. */
export function setContentHeightToVisibleSpace(
  sheetId: SheetType,
  sheet: HTMLElement,
  content: HTMLElement | null,
  snapPoint: number,
) {
  if (!content) return;
  // In a page that is out of sight the slide has not moved yet, so the place of the content in the window says nothing.
  const above = content.getBoundingClientRect().top - sheet.getBoundingClientRect().top;
  const height = `${getSnapPointSheetHeight(snapPoint) - above}px`;
  content.style.height = sheetConfig[sheetId]?.containsElementEditor
    ? height
    : `calc(${height} - var(--current-keyboard-height))`;
}
