import { sortBy } from 'es-toolkit';
import { getCurrentTime } from '#common/utils/timeUtil.ts';

/** `range` is the vertical middle of a child, in unscaled pixels below the top of its list. */
type RangeEntry = { id: string; range: number };

type RegisteredListElement = { id: string; getRange: () => number };

type PreviewBox = Pick<HTMLElement, 'offsetTop' | 'offsetHeight'>;

/** Measures the children as they stand without the drop place, which would otherwise push its own target about. */
function calculateRangeArray(elements: Iterable<RegisteredListElement>, preview?: PreviewBox | null): RangeEntry[] {
  const { offsetTop = Infinity, offsetHeight = 0 } = preview ?? {};
  const entries = Array.from(elements, ({ id, getRange }) => {
    const range = getRange();
    return { id, range: range > offsetTop ? range - offsetHeight : range };
  });
  return sortBy(entries, ['range']);
}

/** The children that one list has drawn. Measuring them forces a layout, so a drag does it only when they change. */
export function createListElementManager(previewRef: { current: PreviewBox | null }) {
  const elements = new Set<RegisteredListElement>();
  let cache: { ranges: RangeEntry[]; time: number } | undefined;

  return {
    /** Answers the function that takes the child out again. */
    registerListElement(element: RegisteredListElement) {
      elements.add(element);
      cache = undefined;
      return () => {
        elements.delete(element);
        cache = undefined;
      };
    },

    /** The ranges, measured no earlier than `time`; without one, now. */
    getRangeArray(time = Infinity) {
      if (!cache || cache.time < time)
        cache = { ranges: calculateRangeArray(elements, previewRef.current), time: getCurrentTime() };
      return cache.ranges;
    },
  };
}

export type ListElementManager = ReturnType<typeof createListElementManager>;

/** The place after the last child whose middle is above `y` and which is not being dragged itself. */
export function getRangeIndex(y: number, ranges: readonly RangeEntry[], zoom = 1, draggedIds: readonly string[] = []) {
  return ranges.findLastIndex(({ id, range }) => y > range * zoom && !draggedIds.includes(id)) + 1;
}
