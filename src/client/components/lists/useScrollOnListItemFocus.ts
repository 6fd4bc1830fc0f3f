/*
 * Tells a list item whether it is highlighted, and scrolls its parent when it becomes so.
 */
import { useLayoutEffect, useRef } from 'react';

function scrollIntoParent(item: HTMLElement, parent: HTMLElement) {
  const itemRect = item.getBoundingClientRect();
  const parentRect = parent.getBoundingClientRect();
  const margin = itemRect.height / 2;
  const roomAbove = itemRect.top - parentRect.top;
  const roomBelow = parentRect.bottom - itemRect.bottom;

  // With an item 40 px high the margin is 20: 10 px of room above scrolls by 10, to the top edge,
  // and 30 px hidden below scrolls by 30, to the bottom edge.
  if (roomAbove < margin) parent.scrollTop += roomAbove;
  else if (roomBelow < margin) parent.scrollTop -= roomBelow;
}

/** The item's direct parent is taken to be the one that scrolls. */
export function useScrollOnListItemFocus<Item extends HTMLElement = HTMLDivElement>({
  focusedIndex,
  index,
}: {
  focusedIndex: number;
  index: number;
}) {
  const ref = useRef<Item>(null);
  const isFocused = focusedIndex === index;

  useLayoutEffect(() => {
    if (isFocused && ref.current?.parentElement) scrollIntoParent(ref.current, ref.current.parentElement);
  }, [isFocused]);

  return [isFocused, ref] as const;
}
