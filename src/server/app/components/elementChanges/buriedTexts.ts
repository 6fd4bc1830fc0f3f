import { isString, uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getWrittenTexts } from '#common/elements/writtenTexts.ts';
import { type ElementStore, isDeleted } from '../elementStore/elementStore.ts';

/** Who has deleted the element or put it, or what it lies in on its board, into the trash. */
function getRemover(elements: ElementStore, id: ElementId): string | undefined {
  const element = elements.get(id);
  if (!element?.location) return undefined;
  if (isDeleted(element)) return element.meta?.modifiedBy;
  if (isElementInTrashSection(element)) return element.location.position?.addedBy;
  const parentId = getBoardIdFromTrashId(element.location.parentId);
  return isBoard(elements.getRow(parentId)?.elementType) ? undefined : getRemover(elements, parentId);
}

/** The elements whose new texts nobody will find, because somebody other than their writer has removed the element. */
export function findBuriedIds(elements: ElementStore, action: AppAction, writerId: string): ElementId[] {
  // A changed comment need not name its thread.
  const ids = uniq(getWrittenTexts(action).map(({ id }) => id)).filter(isString);
  return ids.filter((id) => {
    if (elements.getRow(id)?.state === 'PRESENT') return false;
    const removerId = getRemover(elements, id);
    return removerId !== undefined && removerId !== writerId;
  });
}
