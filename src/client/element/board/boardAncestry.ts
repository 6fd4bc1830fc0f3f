import type { ImQVElementMap } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';

/** Walking up from the element, itself included, the first id that is not loaded. None when the walk ends at a root. */
export function findMissingAncestorId(elements: ImQVElementMap, elementId: string): string | undefined {
  const visited = new Set<string>();
  for (let nextId: string | null | undefined = elementId; nextId && !visited.has(nextId); ) {
    visited.add(nextId);
    const id = getBoardIdFromTrashId(nextId);
    if (!elements.has(id)) return id;
    nextId = getParentId(elements.get(id));
  }
  return undefined;
}
