import { isBoard, isColumn, isCommentThread, isContentElement } from '#common/elements/utils/elementTypeUtils.ts';
import { makeCanDropFn, preventAnyElementPredicate } from '../../../../element/dnd/dropPredicates.ts';
import { inboxCanDrop } from '../../../../inbox/inboxCanDrop.ts';
import { makeRootListDropTarget } from '../../../rootList/rootListDropTarget.ts';

export const quickNotesButtonTarget = makeRootListDropTarget(
  (element) => isContentElement(element) || isCommentThread(element),
);

export const quickNotesCanDrop = makeCanDropFn<{ isEditable?: boolean }>([
  preventAnyElementPredicate([isBoard, isColumn]),
  ({ props, monitor }) => inboxCanDrop(props, monitor),
]);
