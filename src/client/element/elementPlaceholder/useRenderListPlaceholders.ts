import { useLayoutEffect, useMemo } from 'react';
import { getListPlaceholders } from './listPlaceholders.ts';

/** Answers the `placeholders` that the owner of a long list hands to it. */
export function useRenderListPlaceholders(listId: string) {
  const placeholders = useMemo(() => getListPlaceholders(listId), [listId]);
  // The heights are saved in a layout effect, which ends before those of the children take their measurements away.
  useLayoutEffect(() => placeholders.saveElementRenderState, [placeholders]);
  return placeholders;
}
