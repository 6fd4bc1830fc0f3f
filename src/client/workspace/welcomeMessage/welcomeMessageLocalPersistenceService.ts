import { withSessionStorage } from '../../device/deviceSessionService.ts';
import { localStorageService, trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';

// Notes in the browser's storage whose welcome message has been seen.

const getWelcomeMessageBoardKey = (boardId: string) => `quorvine.board.${boardId}.viewed_welcome`;

/** A preview is no visit, so it is remembered only as long as the window is open. */
export const getBoardWelcomeMessageSeen = (boardId: string, isPublishPreview: boolean) => {
  const key = getWelcomeMessageBoardKey(boardId);
  return !!(isPublishPreview
    ? withSessionStorage((storage) => storage.getItem(key))
    : localStorageService.getItem(key));
};

export function setBoardWelcomeMessageSeen(boardId: string, isPublishPreview: boolean) {
  const key = getWelcomeMessageBoardKey(boardId);
  if (isPublishPreview) withSessionStorage((storage) => storage.setItem(key, 'true'));
  else trySetLocalStorageItem(key, 'true');
}
