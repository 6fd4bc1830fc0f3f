import { useEffect, useEffectEvent, useRef } from 'react';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import { getCurrentBoardId } from '../../../currentBoard/currentBoardIdSelector.ts';
import { useAppStore } from '../../../store/storeHooks.ts';
import { getCurrentUserId } from '../../../user/currentUserSelector.ts';
import type { PathStore } from '../drawingEditor/pathStore.ts';
import { getTouchedIds } from '../drawingEditor/rebasePaths.ts';
import { type DrawingDraft, type DrawingTarget, keepDraft } from './keepDraft.ts';

/** Keeps a draft, so that five seconds at most are lost when the page dies. `useDrawingRecovery` brings it back. */
export function useDrawingDraft(store: PathStore, storedPaths: DrawingPaths, target: DrawingTarget) {
  const { getState } = useAppStore();
  const draft = useRef<ReturnType<typeof keepDraft>>(undefined);

  const read = useEffectEvent((): DrawingDraft | undefined => {
    const paths = store.getPaths();
    const touchedIds = getTouchedIds(paths, storedPaths);
    const boardId = getCurrentBoardId(getState());
    if (touchedIds.length === 0 || !boardId) return undefined;
    const touched = new Set(touchedIds);
    const drawn = paths.filter(({ id }) => touched.has(id));
    return { userId: getCurrentUserId(getState()), boardId, target, touchedIds, paths: drawn };
  });

  useEffect(() => {
    draft.current = keepDraft(store, () => read());
    return draft.current.end;
  }, [store]);

  // A save shows in the stored strokes, and the draft can go.
  useEffect(() => draft.current?.clearIfSaved(), [storedPaths]);
}
