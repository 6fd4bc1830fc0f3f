import { isOwnLogoutAction } from '../../auth/authUtils.ts';
import { ANY_BOARD, keepDraft } from '../../element/drafts/keepDraft.ts';
import type { AppMiddleware } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getErrorNoticeData } from './errorNoticeSelector.ts';

/** Keeps lost texts on the device while the notice offers them. The page, or the session, may end before it is read. */
export const lostTextMiddleware: AppMiddleware = ({ getState }) => {
  let draft = keepDraft();

  return (next) => (action) => {
    const before = getErrorNoticeData(getState())?.lostTexts;
    const result = next(action);
    const lostTexts = getErrorNoticeData(getState())?.lostTexts;
    if (lostTexts === before) return result;

    if (lostTexts) draft.put({ userId: getCurrentUserId(getState()), boardId: ANY_BOARD }, { lostTexts });
    else if (isOwnLogoutAction(action)) {
      draft.release();
      draft = keepDraft();
    } else draft.end();
    return result;
  };
};
