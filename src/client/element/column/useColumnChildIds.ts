import { useState } from 'react';
import { shallowEqual } from 'react-redux';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getElementChildIdsSorted } from '../selectors/elementChildrenSelector.ts';

/** The children's ids in list order. The array stays the same until a child comes, goes or changes its place. */
export function useColumnChildIds(elementId: string) {
  const [getChildIds] = useState(() => getElementChildIdsSorted());
  return useAppSelector((state) => getChildIds(state, { elementId }), shallowEqual);
}
