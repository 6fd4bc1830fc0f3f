import type { ElementLike } from '#common/elements/elementModel.ts';
import { elementHasInterestingContentForTrash } from '#common/elements/utils/elementTrashUtils.ts';
import {
  isAnnotation,
  isBoardLike,
  isColumn,
  isCommentThread,
  isTaskList,
} from '#common/elements/utils/elementTypeUtils.ts';

type Contents = { hasChildren: boolean; hasComments: boolean };

/** Whether anybody could want a trashed element back. */
export function elementIsInterestingForTrash(element: ElementLike, { hasChildren, hasComments }: Contents) {
  if (isBoardLike(element) || isAnnotation(element)) return true;
  if (isCommentThread(element)) return hasComments;
  if (hasChildren && (isColumn(element) || isTaskList(element))) return true;
  return elementHasInterestingContentForTrash(element);
}
