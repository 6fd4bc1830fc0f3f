import { useState } from 'react';

type ListFocusOptions = {
  listSize: number;
  /** -1 lets the list start, and end up again, with nothing highlighted. */
  initialFocusIndex: number;
  loop?: boolean;
};

/** A highlight that moves through a list while the browser's focus stays where the keys arrive. */
export function useListFocusManager({ listSize, initialFocusIndex, loop = false }: ListFocusOptions) {
  const [focusedIndex, setFocusedIndex] = useState(initialFocusIndex);
  const [knownSize, setKnownSize] = useState(listSize);
  if (listSize !== knownSize) {
    setKnownSize(listSize);
    if (listSize < knownSize) setFocusedIndex(initialFocusIndex);
  }

  const lastIndex = listSize - 1;
  const setFocusIndex = (index: number) =>
    setFocusedIndex(Math.max(Math.min(index, lastIndex), Math.min(initialFocusIndex, 0)));

  return {
    focusedIndex,
    setFocusIndex,
    moveListFocusUp: () => setFocusIndex(loop && focusedIndex <= 0 ? lastIndex : focusedIndex - 1),
    moveListFocusDown: () => setFocusIndex(loop && focusedIndex >= lastIndex ? 0 : focusedIndex + 1),
  };
}
