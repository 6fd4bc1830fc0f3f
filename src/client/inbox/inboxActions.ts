import { InboxState } from '#common/boards/boardConstants.ts';
import { updateElement } from '../element/actions/elementUpdateActions.ts';
import { clearElementFilter } from '../element/elementFilter/elementFilterActions.ts';
import { getIsElementFilterActive } from '../element/elementFilter/elementFilterSelector.ts';
import { releaseWithContents, selectAllFree } from '../element/selection/selectionActions.ts';
import { setFocusSection } from '../focus/focusActions.ts';
import { closeSheet, openSheet } from '../mobile/structural/sheet/sheetActions.ts';
import { selectIsMobileAppMode } from '../platform/platformSelector.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../utils/undoRedo/undoRedoConstants.ts';
import { WORKSPACE_SECTIONS } from '../workspace/workspaceConstants.ts';
import { isEditableSelector } from '../workspace/workspaceSelector.ts';
import { getInboxElementIds } from './inboxSelector.ts';

/** The inbox's state is stored with the board, but is no edit to undo. Readers change only their own view. */
const setInboxState =
  (id: string, inbox: InboxState): AppThunk =>
  (dispatch, getState) => {
    if (selectIsMobileAppMode(getState())) {
      dispatch(inbox === InboxState.OPEN ? openSheet('Inbox') : closeSheet('Inbox'));
      return;
    }
    const sync = isEditableSelector(getState());
    dispatch(
      updateElement({ id, changes: { inbox }, sync, silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }),
    );
  };

export const openInbox =
  (boardId: string): AppThunk =>
  (dispatch) => {
    dispatch(setInboxState(boardId, InboxState.OPEN));
    dispatch(clearElementFilter());
    dispatch(setFocusSection(WORKSPACE_SECTIONS.INBOX));
  };

/** What goes out of sight leaves the selection, or the next key would act on it. */
export const closeInbox =
  (boardId: string): AppThunk =>
  (dispatch, getState) => {
    if (getIsElementFilterActive(getState())) return;
    dispatch(releaseWithContents(getInboxElementIds(getState())));
    dispatch(setInboxState(boardId, InboxState.CLOSED));
    dispatch(setFocusSection(WORKSPACE_SECTIONS.CANVAS));
  };

export const selectAllInInbox = (): AppThunk => (dispatch, getState) =>
  dispatch(selectAllFree(getInboxElementIds(getState())));
