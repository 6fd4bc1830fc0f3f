import { useState } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { makeTaskRowsSelector } from './taskListSelector.ts';

export function useTaskRows(rootId: string) {
  const [getRows] = useState(makeTaskRowsSelector);
  return useAppSelector((state) => getRows(state, rootId));
}
