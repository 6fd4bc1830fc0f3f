import { getChildIds, type IdGraph } from '../dataStructures/graphUtils.ts';
import type { ElementId, ImQVElementMap } from '../elements/elementModel.ts';
import { isElementInList } from '../elements/utils/elementLocationUtils.ts';
import { sortByScoreProperty } from '../elements/utils/elementSortUtils.ts';
import { isTask } from '../elements/utils/elementTypeUtils.ts';

export const MAX_TASK_DEPTH = 5;

/** A to-do as its list shows it. `index` counts the to-dos of the same parent; `depth` is 0 at the top. */
export type TaskRow = { id: ElementId; parentId: ElementId; index: number; depth: number };

/** All that lies under a list or a to-do, from top to bottom. */
export function getTaskRows(elements: ImQVElementMap, graph: IdGraph, rootId: ElementId): TaskRow[] {
  const isRow = (id: ElementId) => id !== rootId && isTask(elements.get(id)) && isElementInList(elements.get(id));
  const visit = (parentId: ElementId, depth: number): TaskRow[] =>
    getChildIds(graph, parentId)
      .filter(isRow)
      .sort((a, b) => sortByScoreProperty(elements.get(a), elements.get(b)))
      .flatMap((id, index) => [{ id, parentId, index, depth }, ...visit(id, depth + 1)]);
  return visit(rootId, 0);
}

export const getChildRows = (rows: TaskRow[], id: ElementId) => rows.filter(({ parentId }) => parentId === id);

/** The rows of the given to-dos and of all that is nested in them. */
export function getBranchRows(rows: TaskRow[], ids: Iterable<ElementId>): TaskRow[] {
  const branchIds = new Set(ids);
  for (const { id, parentId } of rows) if (branchIds.has(parentId)) branchIds.add(id);
  return rows.filter(({ id }) => branchIds.has(id));
}

/** The to-do that this one would be nested under, if it can be indented. */
export const getIndentParent = (rows: TaskRow[], row: TaskRow) =>
  row.depth < MAX_TASK_DEPTH ? getChildRows(rows, row.parentId)[row.index - 1] : undefined;

type TaskPlace = Omit<TaskRow, 'id'>;

/** The place before `rows[gap]` whose depth is nearest to the wanted one and takes no row from its parent. */
export function getPlaceInGap(rows: TaskRow[], listId: ElementId, gap: number, wantedDepth: number): TaskPlace {
  const above = rows.slice(0, gap);
  const deepest = Math.min((above.at(-1)?.depth ?? -1) + 1, MAX_TASK_DEPTH);
  const depth = Math.max(Math.min(wantedDepth, deepest), rows[gap]?.depth ?? 0);
  const before = above.findLast((row) => row.depth <= depth);
  if (before?.depth === depth) return { parentId: before.parentId, index: before.index + 1, depth };
  return { parentId: before?.id ?? listId, index: 0, depth };
}
