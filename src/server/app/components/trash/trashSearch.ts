import type { ElementId } from '#common/elements/elementModel.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';
import { fold } from '#common/utils/foldText.ts';
import { getQueryRegex, QueryMatchMode } from '#common/utils/getQueryRegex.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import { getTrashEntries, type TrashAsker, type TrashEntry, type TrashOwner } from './trashEntries.ts';

export type TrashSearchRequest = Pick<TrashAsker, 'holder' | 'user'> & { whose: TrashOwner; text: string };

/** Finds what the window finds among the entries that it holds. A column counts for what lies in it. */
export function searchTrash(stores: Pick<TrashAsker, 'db' | 'elements'>, request: TrashSearchRequest): TrashEntry[] {
  const { elements } = stores;
  const pattern = getQueryRegex(request.text, QueryMatchMode.PHRASE);

  function isFound(element: StoredElement): boolean {
    if (getSearchableTexts(element).some((line) => pattern.test(fold(line)))) return true;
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
