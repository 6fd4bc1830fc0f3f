import { useState } from 'react';
import { shallowEqual } from 'react-redux';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getElementChildIdsSorted } from '../selectors/elementChildrenSelector.ts';

/** In list order. The same array until a child comes, goes or changes its place. */
export function useColumnChildIds(elementId: string) {
  const [getChildIds] = useState(() => getElementChildIdsSorted());
  return useAppSelector((state) => getChildIds(state, { elementId }), shallowEqual);
}
