import { isString, uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getWrittenTexts } from '#common/elements/writtenTexts.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';

/** Who has put the element, or what it lies in on its board, into the trash. */
function getRemover(elements: ElementStore, id: ElementId): string | undefined {
  const element = elements.get(id);
  if (!element?.location) return undefined;
  if (isElementInTrashSection(element)) return element.location.position?.addedBy;
  const parentId = getBoardIdFromTrashId(element.location.parentId);
  return isBoard(elements.getRow(parentId)?.elementType) ? undefined : getRemover(elements, parentId);
}

/**
 * The elements whose new texts nobody will find: they have been deleted, if only in another window of the writer, or put
 * into the trash by somebody else.
 */
export function findBuriedIds(elements: ElementStore, action: AppAction, writerId: string): ElementId[] {
  // A changed comment need not name its thread.
  const ids = uniq(getWrittenTexts(action).map(({ id }) => id)).filter(isString);
  return ids.filter((id) => {
    const state = elements.getRow(id)?.state;
    if (state === 'PRESENT') return false;
    if (state === 'DELETED') return true;
    const removerId = getRemover(elements, id);
    return removerId !== undefined && removerId !== writerId;
  });
}
