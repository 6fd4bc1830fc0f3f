import { noop, throttle } from 'es-toolkit';
import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { onLeaving } from '../../offline/unsaved/unsavedRecords.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { type EditOf, keepDraft, type UnsavedEdit } from './keepDraft.ts';

/** With the moment that the writing takes, five seconds at most are lost. */
const INTERVAL = 4.5 * SECOND;

/**
 * Answers `request`, to be called after each change. It has `save` called before long, and at once when the page is
 * hidden, since that may be the last that the page hears.
 */
export function useSaveBeforeLong(save: () => void) {
  const saveLatest = useEffectEvent(save);
  const [saving] = useState(() => ({ request: noop }));

  useLayoutEffect(() => {
    const request = throttle(() => saveLatest(), INTERVAL, { edges: ['trailing'] });
    saving.request = request;
    const stopListening = onLeaving(request.flush);
    return () => {
      stopListening();
      request.flush();
      request.cancel();
    };
  }, [saving]);

  return saving;
}

type Fields = EditOf<'content'>['changes'];

export const toContentEdit = (elementId: string, changes: Fields, before: Fields): UnsavedEdit => ({
  kind: 'content',
  elementId,
  changes,
  before,
});

/**
 * Keeps a draft of what `readEdit` answers, which is nothing while all is saved. Whatever becomes of the page, five
 * seconds at most are lost: `useDraftRecovery` brings the rest back. Call `write` after each change, and `clearIfSaved`
 * after each save and when the edit is thrown away. A component that leaves the page ends no draft.
 */
export function useDraft(readEdit: () => UnsavedEdit | undefined) {
  const { getState } = useAppStore();
  const [kept] = useState(() => keepDraft());
  /** Where the last change was made. When that is written, its author may have gone on to another board. */
  const boardId = useRef<string>(null);

  function write() {
    const edit = readEdit();
    if (!edit) kept.end();
    else if (boardId.current) kept.put({ userId: getCurrentUserId(getState()), boardId: boardId.current }, edit);
  }

  const saving = useSaveBeforeLong(write);
  // This follows on the last write.
  useLayoutEffect(() => kept.release, [kept]);

  const clearIfSaved = useEffectEvent(() => {
    if (!readEdit()) kept.end();
  });
  const [draft] = useState(() => ({
    write() {
      boardId.current = getCurrentBoardId(getState());
      saving.request();
    },
    clearIfSaved: () => clearIfSaved(),
  }));
  return draft;
}
