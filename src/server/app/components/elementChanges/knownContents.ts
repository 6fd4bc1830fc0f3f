// Nobody deletes more than they know of: a window may hold an old copy of what lies in an element, or none.
import { isEqual } from 'es-toolkit';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import { getHandWork, isAsCopied, isCommentAsCopied } from '#common/elements/utils/handWork.ts';
import type { StoredElement } from '../elementStore/elementStore.ts';
import type { ChangeContext } from './elementChecks.ts';
import { getDescendants } from './elementWrites.ts';

type Contents = Pick<ChangeContext, 'elements' | 'comments'>;
type KnownWork = { knownWork?: readonly string[]; isUndoOrRedo?: boolean };

/** Whether all that lies in the element has come with it as a copy, and is still as it came. */
function holdsOnlyCopies({ elements, comments }: Contents, rootId: ElementId) {
  const hasOnlyCopiedComments = (threadId: ElementId) =>
    comments.getOfThread(threadId).every(({ comment, isDeleted }) => isDeleted || isCommentAsCopied(rootId, comment));
  return (
    hasOnlyCopiedComments(rootId) &&
    getDescendants(elements, rootId).every(
      (element) => isAsCopied(rootId, element) && hasOnlyCopiedComments(element._id),
    )
  );
}

/** Whether the sender of a deletion knows of all that would be lost. */
export const isKnownWhole = (context: Contents, element: StoredElement, { knownWork = [], isUndoOrRedo }: KnownWork) =>
  isEqual(isUndoOrRedo ? getHandWork(element) : getWork(element), knownWork) && holdsOnlyCopies(context, element._id);
