import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCard, isColumn, isCommentThread, isDocument } from '#common/elements/utils/elementTypeUtils.ts';
import type { DragItem } from './dndTypes.ts';

export const DRAGGING_CLASS = 'dragging';
export const COPY_CLASS = 'copy';

const CODE_BLOCK_SELECTOR = 'pre';
const TABLE_SELECTOR = 'table';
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
export function prepareElementsForDrag({ draggedElements = [] }: DragItem, isCopy: boolean) {
  const className = isCopy ? COPY_CLASS : DRAGGING_CLASS;

  const frame = requestAnimationFrame(() => {
    const nodes = getDomElements();
    for (const id of getElementIds(draggedElements.filter(mayScrollSideways))) resetScrollPositions(nodes.get(id));

    const ids = new Set(getElementIds(draggedElements.filter(canApplyDragClassManually)));
    marks = { className, ids };
    for (const id of ids) nodes.get(id)?.classList.add(className);
  });

  return () => {
    cancelAnimationFrame(frame);
    marks = undefined;
    for (const node of document.querySelectorAll(`.Element.${className}`)) node.classList.remove(className);
  };
}
