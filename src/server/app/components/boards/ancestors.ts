import type { ElementId } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import type { ElementRow } from '../elementStore/elementRows.ts';
import type { ElementAnswer } from './elementAnswer.ts';

/**
 * What lies above an element, nearest first, as far as it is readable. Columns count: the client works out rights
 * and breadcrumbs by walking up the parents.
 */
export function getReadableAncestors({ elements, reader, isAvailable }: ElementAnswer, id: ElementId) {
  const ancestors = new Map<ElementId, ElementRow>();
  for (let childId = id; ; ) {
    const parentId = reader.lookup(childId)?.location?.parentId;
    const parent = parentId ? elements.getRow(getBoardIdFromTrashId(parentId)) : undefined;
    if (!parent || ancestors.has(parent.id) || !isAvailable(parent)) return [...ancestors.values()];
    ancestors.set(parent.id, parent);
    childId = parent.id;
  }
}
