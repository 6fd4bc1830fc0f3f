import { noop } from 'es-toolkit';
import { useEffect } from 'react';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { removeEndedFiles } from '../../offline/unsaved/unsavedFiles.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getCurrentUserId, isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { selectIsSocketConnected } from '../../utils/socket/socketConnectionSelector.ts';
import { takeDrafts, UPLOADS, type UploadEdit } from '../drafts/keepDraft.ts';

const continueUploads = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const uploads = await takeDrafts<UploadEdit>({ userId: getCurrentUserId(getState()), boardId: UPLOADS });
  if (uploads.length === 0) return removeEndedFiles();
  const { continueUpload } = await loadOnceServed(() => import('./continueUpload.ts'));
  for (const { edit, draft } of uploads) void dispatch(continueUpload(edit, draft));
};

/** Goes on with the files that a closed page has left on this device, at the start and whenever something changes. */
export function useUploadRecovery() {
  const dispatch = useAppDispatch();
  const isUserKnown = useAppSelector(isCurrentUserAvailable);
  const boardId = useAppSelector(getCurrentBoardId);
  const isConnected = useAppSelector(selectIsSocketConnected);

  // Another tab may have been closed since the last time.
  useEffect(() => {
    if (isUserKnown) dispatch(continueUploads()).catch(noop);
  }, [dispatch, isUserKnown, boardId, isConnected]);
}
