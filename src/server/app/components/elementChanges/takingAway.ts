import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isAnnotation, isBoard, isColumn, isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { isCommentAsCopied } from '#common/elements/utils/handWork.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import type { Reaction } from '#common/reactions/reactionModel.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import { getPermission } from '../permissions/rights.ts';
import type { ChangeContext } from './elementChecks.ts';
import { getContainingBoardId, getDescendants } from './elementWrites.ts';

function holdsOthersWork({ comments, editLog, session: { userId } }: ChangeContext, element: StoredElement) {
  const { _id: id, meta } = element;
  const isOthers = (made: { userId?: string }) => made.userId !== userId;
  const hasOthersReaction = (reactions?: Reaction[] | null) => reactions?.some(isOthers) ?? false;
  return (
    meta?.creator !== userId ||
    hasOthersReaction(getContentField<Reaction[]>(element, 'reactions')) ||
    comments.getOfThread(id).some(
      ({ comment, isDeleted }) =>
        !isDeleted &&
        // What others have said in the original stays there.
        !isCommentAsCopied(id, comment) &&
        (isOthers(comment) || hasOthersReaction(comment.content?.reactions)),
    ) ||
    // Nothing in a drawing says who has drawn which of its strokes.
    (isAnnotation(element) && editLog.getWork(id, { userId }).length > 0)
  );
}

/** Whether a board draws a comment thread or a drawing at such a place in it, or in what lies on it. */
export function isFeedbackShown(type: ElementType, hostType: ElementType | undefined, { section }: ElementLocation) {
  const isThread = isCommentThread(type);
  if (section === BoardSection.ATTACHED)
    return isThread && !isBoard(hostType) && getRequiredSavePermission(hostType ?? '') !== ACCESS_BITS.FEEDBACK;
  if (section === BoardSection.CANVAS && isBoard(hostType)) return true;
  const isListed = section === BoardSection.CANVAS || section === BoardSection.INBOX;
  return isThread && isListed && (isBoard(hostType) || isColumn(hostType));
}

/** Whoever may only comment takes off a board what nobody else has put anything into. For what the sender may move on it. */
export function mayTakeAway(context: ChangeContext, element: StoredElement) {
  const { elements, holder } = context;
  if (getRequiredSavePermission(element) !== ACCESS_BITS.FEEDBACK) return true;
  if (canSave(getPermission(elements, holder, getContainingBoardId(elements, element._id)))) return true;
  return ![element, ...getDescendants(elements, element._id)].some((each) => holdsOthersWork(context, each));
}
