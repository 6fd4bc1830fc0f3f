import { useEffect } from 'react';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import type { DrawingTarget } from '../../drafts/keepDraft.ts';
import { useDraft } from '../../drafts/useDraft.ts';
import type { PathStore } from './pathStore.ts';
import { getTouchedIds } from './rebasePaths.ts';

export function useDrawingDraft(store: PathStore, storedPaths: DrawingPaths, target: DrawingTarget) {
  const draft = useDraft(() => {
    const paths = store.getPaths();
    const touchedIds = getTouchedIds(paths, storedPaths);
    if (touchedIds.length === 0) return undefined;
    const touched = new Set(touchedIds);
    return { target, touchedIds, paths: paths.filter(({ id }) => touched.has(id)) };
  });

  useEffect(() => store.subscribe(draft.write), [store, draft]);

  // A save shows in the stored strokes, and the draft can go.
  useEffect(() => draft.clearIfSaved(), [draft, storedPaths]);
}
