import type { DragDropMonitor } from 'dnd-core';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCard, isColumn, isCommentThread, isDocument } from '#common/elements/utils/elementTypeUtils.ts';
import type { DragItem } from './dndTypes.ts';
import { NO_DRAG_OFFSET } from './dragPositionUtils.ts';

export const DRAGGING_CLASS = 'dragging';
export const COPY_CLASS = 'copy';

/** How far, in pixels, somebody moves an element who wants it to stay on top of what it partly covers. */
const NUDGE_DISTANCE = 30;
/** What elements are put into. */
const HOLDERS = '.ColumnFrame, .BoardDropTarget, .task-rows';

const CODE_BLOCK_SELECTOR = 'pre';
const TABLE_SELECTOR = '.TableScroller';
/** These parts of an element scroll sideways inside it. */
const scrollableElementsSelector = `${CODE_BLOCK_SELECTOR}, ${TABLE_SELECTOR}`;

/** The class that the elements of the running drag carry, and their ids. */
let marks: { className: string; ids: Set<string> } | undefined;

/** Previews carry no `data-element-id`, so this always finds the element at its place. */
export const getDomElement = (elementId: string) =>
  document.querySelector<HTMLElement>(`.Element[data-element-id="${CSS.escape(elementId)}"]`);

/** The drawn elements by id: one search in place of one for each of many ids. */
export function getDomElements(): Map<string | undefined, HTMLElement> {
  const nodes = document.querySelectorAll<HTMLElement>('.Element[data-element-id]');
  return new Map(Array.from(nodes, (node) => [node.dataset.elementId, node]));
}

/** A thread changes its shape while it is dragged, so its own view sets the class. */
const canApplyDragClassManually = (element: ElementLike) => !isCommentThread(element);

const mayScrollSideways = (element: ElementLike) => isColumn(element) || isCard(element) || isDocument(element);

/** A copy of a node is never scrolled, so the original is brought in line with its preview. */
function resetScrollPositions(node: HTMLElement | undefined) {
  for (const scroller of node?.querySelectorAll(scrollableElementsSelector) ?? []) scroller.scrollLeft = 0;
}

/** Marks an element that is drawn in the middle of a drag, as when the canvas scrolls. */
export function markIfDragged(elementId: string, node: Element) {
  if (marks?.ids.has(elementId)) node.classList.add(marks.className);
}

/** Marks the dragged elements in the DOM, which spares drawing each of them again. Answers the undo. */
export function prepareElementsForDrag({ draggedElements = [], lineEnds = [] }: DragItem, isCopy: boolean) {
  const elements = [...draggedElements, ...lineEnds];
  const className = isCopy ? COPY_CLASS : DRAGGING_CLASS;

  const frame = requestAnimationFrame(() => {
    const nodes = getDomElements();
    for (const id of getElementIds(elements.filter(mayScrollSideways))) resetScrollPositions(nodes.get(id));

    const ids = new Set(getElementIds(elements.filter(canApplyDragClassManually)));
    marks = { className, ids };
    for (const id of ids) nodes.get(id)?.classList.add(className);
  });

  return () => {
    cancelAnimationFrame(frame);
    marks = undefined;
    for (const node of document.querySelectorAll(`.Element.${className}`)) node.classList.remove(className);
  };
}

/**
 * The pale copy in an element's old place takes no drop that is meant for a column, board or to-do list beneath it.
 * Answers the undo.
 */
export function uncoverHolders(monitor: DragDropMonitor) {
  const { classList } = document.body;
  const unsubscribe = monitor.subscribeToOffsetChange(() => {
    const { x, y } = monitor.getClientOffset() ?? NO_DRAG_OFFSET;
    const movement = monitor.getDifferenceFromInitialOffset() ?? NO_DRAG_OFFSET;
    const isNudge = Math.hypot(movement.x, movement.y) <= NUDGE_DISTANCE;
    const isBeneath = (node: Element) => node.matches(`.Element, ${HOLDERS}`) && !node.closest(`.${DRAGGING_CLASS}`);
    const beneath = isNudge ? undefined : document.elementsFromPoint(x, y).find(isBeneath);
    classList.toggle('drops-into-covered', !!beneath?.closest(HOLDERS));
  });
  return () => {
    unsubscribe();
    classList.remove('drops-into-covered');
  };
}
