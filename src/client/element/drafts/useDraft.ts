import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { type Draft, keepDraft, type UnsavedEdit } from './keepDraft.ts';

/**
 * Keeps a draft, so that five seconds at most are lost when the page dies. `useDraftRecovery` brings it back.
 * Call `write` after each change, and `clearIfSaved` after each save.
 */
export function useDraft(readEdit: () => UnsavedEdit | undefined) {
  const { getState } = useAppStore();
  const kept = useRef<ReturnType<typeof keepDraft>>(undefined);

  const read = useEffectEvent((): Draft | undefined => {
    const edit = readEdit();
    const boardId = getCurrentBoardId(getState());
    return edit && boardId ? { userId: getCurrentUserId(getState()), boardId, edit } : undefined;
  });

  useLayoutEffect(() => {
    kept.current = keepDraft(() => read());
    return kept.current.end;
  }, []);

  const [draft] = useState(() => ({
    write: () => kept.current?.write(),
    clearIfSaved: () => kept.current?.clearIfSaved(),
  }));
  return draft;
}
