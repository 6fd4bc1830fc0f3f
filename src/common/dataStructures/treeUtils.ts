/** Each id with the id of its parent; an id without one is a root. */
type ParentTable = Readonly<Record<string, string | null | undefined>>;

/** The ids of all ancestors, the nearest first. */
export function getAllAncestorIds(parents: ParentTable, id: string): string[] {
  const ancestorIds: string[] = [];
  for (let parentId = parents[id]; parentId; parentId = parents[parentId]) {
    if (ancestorIds.includes(parentId)) {
      console.warn(`Infinite loop in treeUtils/getAllAncestorIds for: ${id}`);
      break;
    }
    ancestorIds.push(parentId);
  }
  return ancestorIds;
}

export const getFullPath = (parents: ParentTable, id: string): string[] => [id, ...getAllAncestorIds(parents, id)];
