// Nobody deletes more than they know of: a window may hold an old copy of what lies in an element, or none.
import { createHash } from 'node:crypto';
import { isEqual, sortBy } from 'es-toolkit';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import type { StoredElement } from '../elementStore/elementStore.ts';
import type { ChangeContext } from './elementChecks.ts';
import { getDescendants } from './elementWrites.ts';

type Contents = Pick<ChangeContext, 'db' | 'elements' | 'comments'>;

const getCommentTexts = ({ comments }: Contents, threadId: ElementId) =>
  comments.getOfThread(threadId).flatMap(({ comment, isDeleted }) => (isDeleted ? [] : [comment.text]));

/**
 * What lies in the element, and the comments of a thread. The same text as long as nobody has added, changed or moved
 * anything; nothing for an element that holds nothing.
 */
function summariseContents(context: Contents, id: ElementId) {
  const contents = getDescendants(context.elements, id);
  const ownComments = getCommentTexts(context, id);
  if (contents.length + ownComments.length === 0) return undefined;

  const entries = sortBy(contents, ['_id']).map((element) => {
    const { _id, location } = element;
    return [_id, location?.parentId, location?.section, getWork(element), getCommentTexts(context, _id)];
  });
  return createHash('sha256')
    .update(JSON.stringify([ownComments, entries]))
    .digest('base64');
}

/** Called for a copy that the service has filled. It can be undone by a window that has never loaded its contents. */
export function noteCopiedContents(context: Contents, id: ElementId) {
  const summary = summariseContents(context, id);
  if (summary)
    context.db.run('INSERT OR REPLACE INTO copied_contents (element_id, summary) VALUES (?, ?)', id, summary);
}

function holdsOnlyCopies(context: Contents, id: ElementId) {
  const summary = summariseContents(context, id);
  if (!summary) return true;
  const copied = context.db.get<{ summary: string }>('SELECT summary FROM copied_contents WHERE element_id = ?', id);
  return copied?.summary === summary;
}

/** Whether the sender of a deletion knows of all that would be lost. */
export const isKnownWhole = (context: Contents, element: StoredElement, knownWork: readonly string[] = []) =>
  isEqual(getWork(element), knownWork) && holdsOnlyCopies(context, element._id);
