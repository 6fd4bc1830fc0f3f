import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { isBoard, isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';
import { fold } from '#common/utils/foldText.ts';
import { getQueryRegex, QueryMatchMode } from '#common/utils/getQueryRegex.ts';
import type { CommentStore } from '../comments/commentStore.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import { getTrashEntries, type TrashAsker, type TrashEntry, type TrashOwner } from './trashEntries.ts';

export type TrashSearchRequest = Pick<TrashAsker, 'holder' | 'user'> & { whose: TrashOwner; text: string };

type TrashSearchStores = Pick<TrashAsker, 'db' | 'elements'> & { comments: CommentStore };

/** Finds what the window finds among the entries that it holds. A column counts for what lies in it. */
export function searchTrash(stores: TrashSearchStores, request: TrashSearchRequest): TrashEntry[] {
  const { elements, comments } = stores;
  const pattern = getQueryRegex(request.text, QueryMatchMode.PHRASE);

  const getCommentLines = (threadId: ElementId) =>
    comments
      .getOfThread(threadId)
      .flatMap(({ comment, isDeleted }) => (isDeleted ? [] : getEditorJsonContentLines(comment.text)));

  function isFound(element: StoredElement): boolean {
    const lines = isCommentThread(element) ? getCommentLines(element._id) : getSearchableTexts(element);
    if (lines.some((line) => pattern.test(fold(line)))) return true;
    if (isBoard(element)) return false;
    return elements.getChildren(element._id).some((child) => !isElementInTrashSection(child) && isFound(child));
  }
  function isEntryFound({ id }: { id: ElementId }) {
    try {
      const element = elements.get(id);
      return !!element && isFound(element);
    } catch {
      // Content is stored as clients send it: one malformed element must not end the search.
      return false;
    }
  }
  return getTrashEntries({ ...stores, ...request }, request.whose).filter(isEntryFound);
}
