import { localStorageService, trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';

const getWelcomeMessageBoardKey = (boardId: string) => `quorvine.board.${boardId}.viewed_welcome`;

/** A preview is no visit, so it is remembered only as long as the page lives. */
const previewedBoardIds = new Set<string>();

export const getBoardWelcomeMessageSeen = (boardId: string, isPublishPreview: boolean) =>
  isPublishPreview ? previewedBoardIds.has(boardId) : !!localStorageService.getItem(getWelcomeMessageBoardKey(boardId));

export function setBoardWelcomeMessageSeen(boardId: string, isPublishPreview: boolean) {
  if (isPublishPreview) previewedBoardIds.add(boardId);
  else trySetLocalStorageItem(getWelcomeMessageBoardKey(boardId), 'true');
}
