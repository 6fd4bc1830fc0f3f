import type { MaybeElement } from '#common/elements/elementModel.ts';
import { isIconViewMode } from '#common/elements/utils/elementDisplayUtils.ts';
import {
  isAnnotation,
  isBoardLike,
  isCommentThread,
  isDocument,
  isLine,
  isTask,
} from '#common/elements/utils/elementTypeUtils.ts';
import { isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getPresentation } from './presentationSelector.ts';

const ELEMENT_NODE = '.Main [data-element-id]';
const CONTROLS = 'a[href], button, input, [data-no-drag], .Checkbox';

/** Boards, documents, threads and the icons of files open by themselves. */
const canBeFocused = (element: MaybeElement) =>
  !!element &&
  ![isBoardLike, isDocument, isIconViewMode, isCommentThread, isLine, isAnnotation].some((isKind) => isKind(element));

export const findElementNode = (id: string) => document.querySelector(`.Main [data-element-id="${CSS.escape(id)}"]`);

/** The element that a click enlarges; nothing where the click keeps its usual meaning. A to-do stands for its list. */
export function getElementToFocus(state: RootState, { target, metaKey, ctrlKey, shiftKey }: MouseEvent) {
  if (!getPresentation(state).get('isFocusModeAllowed') || metaKey || ctrlKey || shiftKey) return undefined;
  if (!(target instanceof Element) || target.closest(CONTROLS) || isCurrentlyEditing(state)) return undefined;

  for (let node = target.closest(ELEMENT_NODE); node; node = node.parentElement?.closest(ELEMENT_NODE) ?? null) {
    const id = node.getAttribute('data-element-id') ?? '';
    const element = getElements(state).get(id);
    if (!isTask(element)) return canBeFocused(element) ? id : undefined;
  }
  return undefined;
}
