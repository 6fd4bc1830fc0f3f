/** Each id with the ids it leads to: its children in a child graph, its parents in a parent graph. */
export type IdGraph = Readonly<Record<string, readonly string[] | undefined>>;

type TraversalEntry = { id: string; depth: number };

type TraversalOptions = {
  /** An id that fails the test is listed, but its children are not. */
  traversalPredicateFn?: (id: string) => boolean;
  /** The deepest level to list; 0 means no limit. */
  maxDepth?: number;
  /** The ids that were met already. Pass the same record to several walks to share it. */
  visited?: Record<string, boolean>;
  /** The depth of the start id. */
  depth?: number;
  result?: TraversalEntry[];
};

type MaybeId = string | null | undefined;
type MaybeTraversal = readonly TraversalEntry[] | null | undefined;

const NO_IDS: readonly string[] = [];

export const getChildIds = (graph: IdGraph, id: string): readonly string[] => graph[id] ?? NO_IDS;

export const getAllChildIds = (graph: IdGraph, ids?: readonly string[] | null): string[] =>
  ids ? ids.flatMap((id) => getChildIds(graph, id)) : [];

export function breadthFirstTraversal(graph: IdGraph, startId: string, maxDepth = 0): TraversalEntry[] {
  const listed = new Set([startId]);
  const entries = [{ id: startId, depth: 0 }];
  // The list is its own queue: the loop reaches the entries that it appends.
  for (const { id, depth } of entries) {
    if (maxDepth && depth === maxDepth) break;
    for (const childId of getChildIds(graph, id)) {
      if (listed.has(childId)) continue;
      listed.add(childId);
      entries.push({ id: childId, depth: depth + 1 });
    }
  }
  return entries;
}

export function depthFirstTraversal(graph: IdGraph, startId: string, options: TraversalOptions = {}): TraversalEntry[] {
  const { traversalPredicateFn, maxDepth = 0, visited = {}, depth: startDepth = 0, result = [] } = options;

  const visit = (id: string, depth: number) => {
    if (visited[id]) return;
    visited[id] = true;
    result.push({ id, depth });
    if (traversalPredicateFn && !traversalPredicateFn(id)) return;
    if (maxDepth && depth === maxDepth) return;
    for (const childId of getChildIds(graph, id)) visit(childId, depth + 1);
  };

  visit(startId, startDepth);
  return result;
}

export function simpleDepthFirstTraversal(
  graph: IdGraph,
  startId: MaybeId,
  visited: Record<string, boolean> = {},
  result: string[] = [],
): string[] {
  if (!startId || visited[startId]) return result;
  visited[startId] = true;
  result.push(startId);
  for (const childId of getChildIds(graph, startId)) simpleDepthFirstTraversal(graph, childId, visited, result);
  return result;
}

export const getFromDepthFirstTraversal = (traversal: MaybeTraversal, id: MaybeId) =>
  traversal && id ? traversal.find((entry) => entry.id === id) : null;

export const getIndexFromDepthFirstTraversal = (traversal: MaybeTraversal, id: MaybeId): number =>
  traversal && id ? traversal.findIndex((entry) => entry.id === id) : -1;

export const getAllIdsStartingFrom = (graph: IdGraph, startId: string, options?: TraversalOptions): string[] =>
  depthFirstTraversal(graph, startId, options).map((entry) => entry.id);

export const getDescendantIds = (graph: IdGraph, startId: string, options?: TraversalOptions): string[] =>
  getAllIdsStartingFrom(graph, startId, options).slice(1);

export const isDescendantId = (graph: IdGraph, ancestorId: string, candidateId: string): boolean =>
  getDescendantIds(graph, ancestorId).includes(candidateId);

export function getSubGraph(
  graph: IdGraph,
  startId: string,
  result: Record<string, readonly string[]> = {},
): Record<string, readonly string[]> {
  if (result[startId]) return result;
  const childIds = getChildIds(graph, startId);
  result[startId] = childIds;
  for (const childId of childIds) getSubGraph(graph, childId, result);
  return result;
}

/** The groups overlap unless the graph lists every relation in both directions. */
export function getConnectedGroups(graph: IdGraph): string[][] {
  const reached = new Set<string>();
  const groups: string[][] = [];
  for (const startId of Object.keys(graph)) {
    if (reached.has(startId)) continue;
    const group = getAllIdsStartingFrom(graph, startId);
    groups.push(group);
    for (const id of group) reached.add(id);
  }
  return groups;
}
