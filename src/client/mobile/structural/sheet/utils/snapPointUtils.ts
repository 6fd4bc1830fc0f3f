import { minBy, uniq } from 'es-toolkit';
import { getSheetSnapPointWindowHeight, getSnapPointSheetHeight, type SheetDragState } from './sheetHeightUtils.ts';

/** A share of the window's height. "0.5max" is as high as the content needs but at most 0.5; none is "1max". */
export type DefaultSnapPoint = number | `${number}max` | undefined;

/** For how many milliseconds a released sheet is taken to fly on. */
const VELOCITY_MULTIPLIER = 200;

/** Ascending. 0 is the closed position. */
export function initialiseSnapPoints(snapPoints: readonly number[], preventDismiss?: boolean) {
  const openPoints = uniq(snapPoints.filter((point) => point > 0 && point <= 1)).sort((a, b) => a - b);
  return preventDismiss ? openPoints : [0, ...openPoints];
}

export const getSnapPointTopValue = (snapPoint: number) => window.innerHeight - getSnapPointSheetHeight(snapPoint);

export function getNewActiveSnapPoint(drag: SheetDragState, snapPoints: readonly number[]) {
  const projectedTop = drag.currentY - drag.sheetTouchOffset - VELOCITY_MULTIPLIER * drag.velocity;
  return minBy(snapPoints, (point) => Math.abs(getSnapPointTopValue(point) - projectedTop)) ?? 0;
}

/** 0 for a sheet that goes by its content and has none yet. */
export function getInitialSnapPoint(defaultSnapPoint: DefaultSnapPoint, sheet: HTMLElement) {
  if (typeof defaultSnapPoint === 'number') return defaultSnapPoint;

  const cap = defaultSnapPoint ? Number.parseFloat(defaultSnapPoint) : 1;
  // The sheet's height is capped while it is measured, so that content which scrolls keeps its position.
  sheet.style.maxHeight = `${getSnapPointSheetHeight(cap)}px`;
  sheet.classList.add('content-height');
  const height = sheet.offsetHeight;
  sheet.classList.remove('content-height');
  sheet.style.maxHeight = '';
  return Math.min(cap, height / getSheetSnapPointWindowHeight());
}
