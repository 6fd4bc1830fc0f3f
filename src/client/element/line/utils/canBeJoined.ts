import { displayCommentAsCollapsed } from '#common/comments/commentDisplayUtils.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { isAnnotation, isCommentThread, isLine } from '#common/elements/utils/elementTypeUtils.ts';

/** Whether a line can end at the element. A comment's pin is too small for that. */
export const canBeJoined = (element: MaybeElement) =>
  !isLine(element) && !isAnnotation(element) && !(isCommentThread(element) && displayCommentAsCollapsed(element));
