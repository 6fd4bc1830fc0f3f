import { pick } from 'es-toolkit';
import { isOwnLogoutAction } from '../../auth/authUtils.ts';
import { ANY_BOARD, keepDraft } from '../../element/drafts/keepDraft.ts';
import { removeEndedFiles } from '../../offline/unsaved/unsavedFiles.ts';
import type { AppMiddleware } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getErrorNoticeData, hasLostWork } from './errorNoticeSelector.ts';

/** Keeps lost texts and files on the device while the notice offers them. The page, or the session, may end before. */
export const lostWorkMiddleware: AppMiddleware = ({ getState }) => {
  let draft = keepDraft();

  return (next) => (action) => {
    const before = getErrorNoticeData(getState());
    const result = next(action);
    const data = getErrorNoticeData(getState());
    if (data === before || !(hasLostWork(data) || hasLostWork(before))) return result;

    if (hasLostWork(data)) {
      const owner = { userId: getCurrentUserId(getState()), boardId: ANY_BOARD };
      draft.put(owner, pick(data ?? {}, ['lostTexts', 'lostFiles']));
    } else if (isOwnLogoutAction(action)) {
      draft.release();
      draft = keepDraft();
    } else {
      draft.end();
      if (before?.lostFiles) void removeEndedFiles();
    }
    return result;
  };
};
