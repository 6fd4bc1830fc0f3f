import { intersection, sortBy, union } from 'es-toolkit';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { canvasElementSorter } from '#common/elements/utils/elementSortUtils.ts';
import { getElementSortIndexMap } from '../../workspace/main/elementStacking.ts';

type SortIndexes = ReadonlyMap<string, number>;

/** This lies well inside what a z-index can hold. */
const HIGHEST_INDEX = 2 ** 30;

/** Rising numbers for the ids. An id keeps the number that it has, as long as the others fit in between. */
export function numberInOrder(ids: readonly string[], held: SortIndexes): SortIndexes {
  const indexes = new Map<string, number>();
  let waiting: string[] = [];
  let last = 0;

  function placeWaitingBelow(limit: number) {
    const step = Math.floor((limit - last) / (waiting.length + 1));
    for (const [place, id] of waiting.entries()) indexes.set(id, last + step * (place + 1));
    waiting = [];
    last = limit;
    return step > 0;
  }

  for (const id of ids) {
    const index = held.get(id) ?? 0;
    if (index - last > waiting.length) {
      placeWaitingBelow(index);
      indexes.set(id, index);
    } else waiting.push(id);
  }
  return placeWaitingBelow(HIGHEST_INDEX) ? indexes : numberInOrder(ids, new Map());
}

/**
 * Stacks only the mounted elements, since sorting a whole large board would be felt at every drop.
 * Each answer builds on the last, so that the few elements that a scroll brings in redraw no others.
 */
export function createStacker() {
  let backToFront: ImQVElement[] = [];
  let indexes: SortIndexes = new Map();

  return (elements: ImQVElement[], state: Parameters<typeof getElementSortIndexMap>[1]) => {
    // The last order is the start of the next: what is almost in order sorts in one pass.
    backToFront = union(intersection(backToFront, elements), elements).sort(canvasElementSorter);
    const ranks = sortBy(Object.entries(getElementSortIndexMap(backToFront, state)), [([, rank]) => rank]);
    indexes = numberInOrder(
      ranks.map(([id]) => id),
      indexes,
    );
    return indexes;
  };
}
