import { closePopup, openPopup } from '#client/components/popupPanel/popupActions.ts';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { isCurrentBoardFetched } from '#client/element/board/boardSelector.ts';
import { getHasFilterHits } from '#client/element/elementFilter/elementFilterSelector.ts';
import { clearUrlFilterParams, navigateToUrl } from '#client/routing/navigationActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { associatePermissionIdToBoard } from '#client/utils/permissions/permissionsActions.ts';
import { staysOpen } from '#client/workspace/rootList/rootListPopup.ts';
import { getBoardResultLink } from './boardResultLink.ts';

/** Notes the links of results, so that a board which the user holds only by a link is opened through it. */
export const noteResultLinks =
  (results: readonly { boardId: string; permissionId?: string }[]): AppThunk =>
  (dispatch) => {
    for (const { boardId, permissionId } of results)
      if (permissionId) dispatch(associatePermissionIdToBoard({ permissionId, boardId }));
  };

/** Opens the board with the query's matches marked and the given elements in view. */
export const navigateToBoardResultUrl =
  (boardId: string, query: string, ids?: readonly string[]): AppThunk =>
  (dispatch, getState) => {
    const { to, replaceUrl } = getBoardResultLink(getState(), boardId, query, ids);
    dispatch(navigateToUrl(to, { replaceUrl }));
  };

export const filterCurrentBoard =
  (query: string): AppThunk =>
  (dispatch, getState) => {
    const boardId = getCurrentBoardId(getState());
    dispatch(query && boardId ? navigateToBoardResultUrl(boardId, query) : clearUrlFilterParams());
  };

/** Ends a search. The board that a result has just opened may still be on its way, and keeps its filter. */
export const clearFilterWithoutHits = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  if (isCurrentBoardFetched(state) && !getHasFilterHits(state)) dispatch(clearUrlFilterParams());
};

export const openFoundQuickNotes = (): AppThunk => (dispatch) => {
  dispatch(closePopup(PopupId.SEARCH));
  dispatch(openPopup(PopupId.QUICK_NOTES, staysOpen));
};
