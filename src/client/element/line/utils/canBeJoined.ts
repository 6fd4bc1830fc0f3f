import { isCommentPin } from '#common/comments/commentDisplayUtils.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { isAnnotation, isLine } from '#common/elements/utils/elementTypeUtils.ts';

/** Whether a line can end at the element. A comment's pin is too small for that. */
export const canBeJoined = (element: MaybeElement) =>
  !isLine(element) && !isAnnotation(element) && !isCommentPin(element);
