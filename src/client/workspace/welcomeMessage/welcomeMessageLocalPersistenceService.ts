import { localStorageService, trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';

const getWelcomeMessageBoardKey = (boardId: string) => `quorvine.board.${boardId}.viewed_welcome`;

export const getBoardWelcomeMessageSeen = (boardId: string) =>
  !!localStorageService.getItem(getWelcomeMessageBoardKey(boardId));

export const setBoardWelcomeMessageSeen = (boardId: string) =>
  trySetLocalStorageItem(getWelcomeMessageBoardKey(boardId), 'true');
