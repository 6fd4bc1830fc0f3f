/*
 * Compares the notice's data before and after each action and brings two drafts into line with it.
 * One holds what the open notice offers, the other the texts that the socket reports as lost. They
 * are separate so that closing the notice does not end the draft of texts it has not shown.
 */
import { pick } from 'es-toolkit';
import { isAction } from '#common/actionUtils.ts';
import { isOwnLogoutAction } from '../../auth/authUtils.ts';
import { ANY_BOARD, keepDraft } from '../../element/drafts/keepDraft.ts';
import { removeEndedFiles } from '../../offline/unsaved/unsavedFiles.ts';
import type { AppMiddleware } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import type { LostTextsAction } from '../../utils/socket/socketActions.ts';
import { SOCKET_LOST_TEXTS_CHANGED } from '../../utils/socket/socketConstants.ts';
import { getErrorNoticeData, hasLostWork } from './errorNoticeSelector.ts';

/**
 * Keeps lost texts and files on the device from the moment when they are refused until their owner has closed the notice
 * that offers them. The page, or the session, may end before.
 */
export const lostWorkMiddleware: AppMiddleware = ({ getState }) => {
  let [offered, untold] = [keepDraft(), keepDraft()];

  return (next) => (action) => {
    const before = getErrorNoticeData(getState());
    // Read before the action runs, because the action itself may change who is logged in.
    const owner = { userId: getCurrentUserId(getState()), boardId: ANY_BOARD };
    const result = next(action);
    const data = getErrorNoticeData(getState());

    // Must come first: if the logout clears the notice, the last branch would take that for its
    // closing and end the draft.
    if (isOwnLogoutAction(action)) {
      for (const draft of [offered, untold]) draft.release();
      [offered, untold] = [keepDraft(), keepDraft()];
    } else if (isAction<LostTextsAction>(action, SOCKET_LOST_TEXTS_CHANGED)) {
      // Each such action replaces the whole list, so an empty one ends the draft.
      if (action.lostTexts.length > 0) untold.put(owner, { kind: 'lostWork', lostTexts: action.lostTexts });
      else untold.end();
    } else if (data !== before && hasLostWork(data)) {
      offered.put(owner, { kind: 'lostWork', ...pick(data ?? {}, ['lostTexts', 'lostFiles']) });
    } else if (data !== before && hasLostWork(before)) {
      // The reducer carries lost work over into later notices, so it is gone only once the notice
      // is.
      offered.end();
      if (before?.lostFiles) void removeEndedFiles();
    }
    return result;
  };
};
