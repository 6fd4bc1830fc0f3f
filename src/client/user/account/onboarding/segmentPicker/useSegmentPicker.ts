import { useCallback, useEffect, useState } from 'react';
import { redirectToCurrentBoard } from '#client/routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { updateCurrentUser } from '#client/user/currentUserActions.ts';
import { currentUserHasSegment } from '#client/user/currentUserSelector.ts';
import type { UserChanges } from '#common/users/userModel.ts';
import { SKIPPED } from './segmentAnswers.ts';
import { fetchSegmentPickerData, selectSegmentPickerData } from './segmentService.ts';

export function useSegmentPickerDataFetching() {
  const dispatch = useAppDispatch();
  const [hasFailed, setHasFailed] = useState(false);
  const fetchData = useCallback(() => {
    setHasFailed(false);
    dispatch(fetchSegmentPickerData()).catch(() => setHasFailed(true));
  }, [dispatch]);

  useEffect(fetchData, [fetchData]);
  return { data: useAppSelector(selectSegmentPickerData), hasFailed, onRetry: fetchData };
}

export function useSegmentPickerEnding() {
  const dispatch = useAppDispatch();
  const hasSegment = useAppSelector(currentUserHasSegment);

  return {
    /** Without answers it is a skip, which leaves earlier answers as they are. */
    save(answers?: UserChanges) {
      if (answers || !hasSegment) dispatch(updateCurrentUser({ changes: answers ?? SKIPPED, personal: true }));
    },
    // The address is replaced: otherwise, going back would ask the questions again.
    leave: () => void dispatch(redirectToCurrentBoard()),
  };
}
