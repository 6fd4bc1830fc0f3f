import { returnFocusToSelection } from '../../canvas/keyboard/stepThroughElements.ts';
import { modalOpened } from '../../components/modal/modalActions.ts';
import { ModalName } from '../../components/modal/modalConstants.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { closeInbox, openInbox } from '../../inbox/inboxActions.ts';
import { getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { focusFirstOf, getTabbableElements } from '../../utils/dom/tabbableElements.ts';

export const openShortcutsModal = () => modalOpened(ModalName.SHORTCUTS);

export const toggleInbox = (): AppThunk => (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState());
  if (boardId) dispatch(getIsInboxOpen(getState()) ? closeInbox(boardId) : openInbox(boardId));
};

/** Leads from an element, or its text, to its tools, and from there back: Tab would take the selection along. */
export const switchToTools = (): AppThunk => (dispatch) => {
  const toolbar = document.getElementById('toolbar');
  if (toolbar?.contains(document.activeElement)) return dispatch(returnFocusToSelection());
  const [first, ...others] = getTabbableElements(toolbar?.querySelector('.toolbar-window'));
  // With a selection, the first tool only lets go of it.
  focusFirstOf(first?.matches('.ToolbarDismissTool') ? [...others, first] : [first, ...others]);
};
