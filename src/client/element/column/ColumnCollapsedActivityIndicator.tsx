import { useState } from 'react';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { ActivityDot } from '../activity/ActivityDot.tsx';
import { boardHierarchicalActivitySelector, elementActivityMapSelector } from '../activity/boardActivitySelector.ts';

type Props = { childElementIds: readonly string[] };

const makeColumnHasActivitySelector = () =>
  createShallowSelector(
    (_state: RootState, props: Props) => props.childElementIds,
    elementActivityMapSelector,
    boardHierarchicalActivitySelector,
    (ids, elements, boards) => ids.some((id) => elements[id] ?? boards[id]),
  );

/** Stands in for the children's own marks, which a collapsed column hides. */
export function ColumnCollapsedActivityIndicator(props: Props) {
  const [columnHasActivitySelector] = useState(makeColumnHasActivitySelector);
  return useAppSelector((state) => columnHasActivitySelector(state, props)) ? <ActivityDot /> : null;
}
