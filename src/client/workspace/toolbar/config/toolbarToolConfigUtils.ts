import type { List } from 'immutable';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';

export const feedbackRequired = () => ACCESS_BITS.FEEDBACK;

export const commentsFeedbackOtherwiseAll = (elements: List<ImQVElement>) =>
  elements.every(isCommentThread) ? ACCESS_BITS.FEEDBACK : ACCESS_BITS.WRITE;

export const allSelectedElementsOnCanvas = (elements: List<ImQVElement>) => elements.every(isElementOnCanvas);

export const noSelectedElementsInIconViewMode = (elements: List<ImQVElement>) => !elements.some(isIconViewLike);
