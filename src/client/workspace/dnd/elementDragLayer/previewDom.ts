import { COPY_CLASS, DRAGGING_CLASS } from '#client/element/dnd/elementDragUtils.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getMediaType } from '#common/elements/utils/elementPropertyUtils.ts';
import { isCommentThread, isLine, isLink, isTable } from '#common/elements/utils/elementTypeUtils.ts';
import { MEDIA_TYPES } from '#common/links/richMediaConstants.ts';

/** Elements in a list have the list's width, embeds would load again, and the others change shape while dragged. */
export const shouldCloneElementType = (element: ElementLike) =>
  isElementOnCanvas(element) &&
  !isTable(element) &&
  !isCommentThread(element) &&
  !isLine(element) &&
  !(isLink(element) && getMediaType(element) === MEDIA_TYPES.RICH);

/** The copy gives up its ids, so that no search for an element finds its preview. */
export function appendDomClone(node: HTMLElement, box: HTMLElement) {
  const clone = node.cloneNode(true) as HTMLElement;
  // A copied player would begin anew, with its sound. A film would do so even outside the page, were its address left.
  for (const player of clone.querySelectorAll('.RichMedia :is(iframe, video)')) {
    player.removeAttribute('src');
    player.remove();
  }
  box.append(clone);
  clone.classList.remove(DRAGGING_CLASS, COPY_CLASS);
  clone.style.contentVisibility = 'visible';
  // Inside a drawing, ids tie its parts together.
  for (const part of box.querySelectorAll('[data-element-id], [id]:not(svg *)')) {
    part.removeAttribute('id');
    part.removeAttribute('data-element-id');
  }
  return clone;
}

/** Adds two shadows: the first is that of the element at rest. Answers the function that removes them. */
export function createElementDragPreviewShadows(box: HTMLElement) {
  const shadows = ['drag-preview-initial-shadow', 'drag-preview-shadow'].map((className) =>
    Object.assign(document.createElement('div'), { className }),
  );
  box.querySelector('.drag-handle')?.prepend(...shadows);
  return () => {
    for (const shadow of shadows) shadow.remove();
  };
}
