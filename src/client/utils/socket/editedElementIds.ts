import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isCommentChange } from '#common/comments/commentActions.ts';
import { getNamedIds } from '#common/elements/elementActionKinds.ts';

/** The elements that an action changes, for a comment its thread; none for an action that is no edit. */
export const getEditedElementIds = (action: AppAction) =>
  flattenBatch(action).flatMap((member) => (isCommentChange(member) ? [member.threadId] : getNamedIds(member)));

export const isElementEdit = (action: AppAction) => getEditedElementIds(action).length > 0;
