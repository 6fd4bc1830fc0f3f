import { useLayoutEffect, useMemo } from 'react';
import { getListPlaceholders } from './listPlaceholders.ts';

/** For the owner of a long list, which hands the answer to it as `placeholders`. */
export function useRenderListPlaceholders(listId: string) {
  const placeholders = useMemo(() => getListPlaceholders(listId), [listId]);
  // A layout effect ends before those of the children, which take their measurements away.
  useLayoutEffect(() => placeholders.saveElementRenderState, [placeholders]);
  return placeholders;
}
