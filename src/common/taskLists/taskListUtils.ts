import { mapValues } from 'es-toolkit';
import { getAllIdsStartingFrom, getSubGraph, type IdGraph } from '../dataStructures/graphUtils.ts';
import type { ElementId, ImQVElement, ImQVElementMap } from '../elements/elementModel.ts';
import { getParentId } from '../elements/utils/elementPropertyUtils.ts';
import { sortByScoreProperty } from '../elements/utils/elementSortUtils.ts';
import { isTask, isTaskList } from '../elements/utils/elementTypeUtils.ts';

type TaskStep = { elements: ImQVElementMap; elementGraph: IdGraph; elementId: ElementId };

/** The nearest to-do list, starting with the element itself. */
export function getTaskListAncestorId(elements: ImQVElementMap, elementId: ElementId): ElementId | undefined {
  // Two people's moves can cross and leave a ring of parents for a moment.
  const visited = new Set<ElementId>();
  for (let id: ElementId | undefined = elementId; id && !visited.has(id); id = getParentId(elements.get(id))) {
    if (isTaskList(elements.get(id))) return id;
    visited.add(id);
  }
  return undefined;
}

function getDescendantIdsInOrder(elements: ImQVElementMap, elementGraph: IdGraph, listId: ElementId): ElementId[] {
  const byScore = (a: ElementId, b: ElementId) => sortByScoreProperty(elements.get(a), elements.get(b));
  const sortedGraph = mapValues(getSubGraph(elementGraph, listId), (childIds) => childIds.toSorted(byScore));
  return getAllIdsStartingFrom(sortedGraph, listId).slice(1);
}

/** Steps through a list's to-dos as they are shown. Forward it ends at the last; backward it wraps round to that. */
export const getAdjacentTask =
  (forward: boolean) =>
  ({ elements, elementGraph, elementId }: TaskStep): ImQVElement | undefined => {
    const listId = getTaskListAncestorId(elements, elementId);
    if (!listId) return undefined;

    const ids = getDescendantIdsInOrder(elements, elementGraph, listId);
    const index = ids.indexOf(elementId);
    if (index === -1 && elementId !== listId) return undefined;

    const candidateIds = forward ? ids.slice(index + 1) : [...ids, ...ids.slice(0, Math.max(index, 0))].reverse();
    return candidateIds.map((id) => elements.get(id)).find(isTask);
  };

export const getNextTask = getAdjacentTask(true);
export const getPreviousTask = getAdjacentTask(false);
