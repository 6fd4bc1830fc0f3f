import { makeCanDropFn, preventAnyElementPredicate } from '#client/element/dnd/dropPredicates.ts';
import { inboxCanDrop } from '#client/inbox/inboxCanDrop.ts';
import { makeRootListDropTarget } from '#client/workspace/rootList/rootListDropTarget.ts';
import {
  isBoard,
  isColumn,
  isCommentThread,
  isContentElement,
  isTask,
} from '#common/elements/utils/elementTypeUtils.ts';

export const quickNotesButtonTarget = makeRootListDropTarget(
  (element) => isContentElement(element) || isCommentThread(element) || isTask(element),
);

export const quickNotesCanDrop = makeCanDropFn<{ isEditable?: boolean }>([
  preventAnyElementPredicate([isBoard, isColumn]),
  ({ props, monitor }) => inboxCanDrop(props, monitor),
]);
