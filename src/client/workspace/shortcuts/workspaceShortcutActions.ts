import { modalOpened } from '../../components/modal/modalActions.ts';
import { ModalName } from '../../components/modal/modalConstants.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { closeInbox, openInbox } from '../../inbox/inboxActions.ts';
import { getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';

export const openShortcutsModal = () => modalOpened(ModalName.SHORTCUTS);

export const toggleInbox = (): AppThunk => (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState());
  if (boardId) dispatch(getIsInboxOpen(getState()) ? closeInbox(boardId) : openInbox(boardId));
};
