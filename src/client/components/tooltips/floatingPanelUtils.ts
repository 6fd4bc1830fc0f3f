import type { MaybeElement } from '#common/elements/elementModel.ts';
import { isRootBoardElement } from '#common/elements/utils/elementLocationUtils.ts';
import type { Margins } from '#common/maths/geometry/geometryTypes.ts';
import { toCssPx } from '../../utils/cssUtil.ts';
import type { Box } from './panelPlacement.ts';

const findLast = (selector: string) => [...document.querySelectorAll(selector)].at(-1);

/** A panel shares the layer of whatever is on top. */
export const getFloatingPanelMountPoint = (selector?: string): Element | null =>
  (selector ? document.querySelector(selector) : null) ??
  findLast('#app .FullScreenModal:not([inert]) .modal-positioner') ??
  findLast('#app .SheetLayer:not(.closing) > .Sheet') ??
  document.querySelector('#app .Workspace.workspace-ready');

/** A root board has no title row. `extraBottom` is for the on-screen keyboard. */
export const getHeaderAvoidanceInsets = (gridSize: number, currentBoard: MaybeElement, extraBottom = 0): Margins => ({
  top: gridSize * (isRootBoardElement(currentBoard) ? 5.3 : 10),
  right: gridSize,
  bottom: 2 * gridSize + extraBottom,
  left: gridSize,
});

/** Answers nothing for a target that is missing or takes no room. */
export function measureTarget(target: Element | null): Box | undefined {
  const rect = target?.getBoundingClientRect();
  return rect?.width && rect.height ? rect : undefined;
}

/** The size of an element without the transforms of a running animation. */
export const getLayoutSize = (element: HTMLElement) => ({ width: element.offsetWidth, height: element.offsetHeight });

/** Puts an absolutely positioned element at a place in the window, wherever it is mounted. */
export function moveToWindowPosition(element: HTMLElement, { left, top }: { left: number; top: number }) {
  const parent = element.offsetParent ?? document.body;
  const origin = parent.getBoundingClientRect();
  element.style.left = toCssPx(Math.round(left - origin.left - parent.clientLeft + parent.scrollLeft));
  element.style.top = toCssPx(Math.round(top - origin.top - parent.clientTop + parent.scrollTop));
}
