import { type RefObject, useLayoutEffect, useRef } from 'react';
import { requestMeasuringInside } from '../components/measurementsStore/measuringObserver.ts';
import { prefersReducedMotion } from '../platform/platformBrowserUtils.ts';

/** A slide is added to what is under way, so that a row which is called back turns round without a jump. */
const MAKE_ROOM: KeyframeAnimationOptions = { duration: 200, easing: 'ease-out', composite: 'add' };

/** This many rows fill a window. Every animated row gets a graphics layer of its own. */
const REACH = 20;

/** `index` is the row before which the drop place stands; without a place, the number of rows. */
type DropPlace = { index: number; height: number };

const getShift = (place: DropPlace, row: number) => (row >= place.index ? place.height : 0);

function slideRows(list: HTMLElement, before: DropPlace, after: DropPlace) {
  const rows = list.querySelectorAll<HTMLElement>(':scope > .ListElement');
  const isNear = ({ index, height }: DropPlace, row: number) => height > 0 && Math.abs(row - index) < REACH;

  for (const [row, node] of rows.entries()) {
    const distance = getShift(before, row) - getShift(after, row);
    if (distance === 0 || !(isNear(before, row) || isNear(after, row))) continue;
    const animation = node.animate({ translate: [`0 ${distance}px`, '0 0'] }, MAKE_ROOM);
    animation.onfinish = () => requestMeasuringInside(node);
  }
}

/** Lets the rows slide aside for the drop place. The layout changes at once, so the drag aims at still rows. */
export function useMakeRoom(
  listRef: RefObject<HTMLElement | null>,
  previewRef: RefObject<HTMLElement | null>,
  childElementIds: readonly string[],
  hoveredIndex = childElementIds.length,
) {
  const last = useRef<DropPlace & { childElementIds: readonly string[] }>(undefined);

  useLayoutEffect(() => {
    const before = last.current;
    last.current = { childElementIds, index: hoveredIndex, height: previewRef.current?.offsetHeight ?? 0 };

    // No row slides at a drop: the element takes the place that was made for it.
    if (!listRef.current || before?.childElementIds !== childElementIds) return;
    if (!prefersReducedMotion()) slideRows(listRef.current, before, last.current);
  }, [listRef, previewRef, childElementIds, hoveredIndex]);
}
