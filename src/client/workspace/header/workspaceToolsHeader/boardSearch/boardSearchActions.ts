import { closePopup, openPopup } from '../../../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../../../components/popupPanel/popupConstants.ts';
import { getCurrentBoardId } from '../../../../currentBoard/currentBoardIdSelector.ts';
import { ELEMENT_FILTER_CONTEXTS } from '../../../../element/elementFilter/elementFilterConstants.ts';
import { withQuery } from '../../../../routing/locationUtils.ts';
import { clearUrlFilterParams, navigateToUrl } from '../../../../routing/navigationActions.ts';
import { ROUTE_QUERY_KEYS } from '../../../../routing/routingConstants.ts';
import { getUrlPermissionId } from '../../../../routing/routingSelector.ts';
import type { AppThunk } from '../../../../store/storeTypes.ts';
import { associatePermissionIdToBoard } from '../../../../utils/permissions/permissionsActions.ts';
import { getClosestPermissionId } from '../../../../utils/permissions/permissionsSelector.ts';
import { staysOpen } from '../../../rootList/rootListPopup.ts';

/** So that a board which the user holds only by a link is opened through it. */
export const noteResultLinks =
  (results: readonly { _id: string; permissionId?: string }[]): AppThunk =>
  (dispatch) => {
    for (const { _id, permissionId } of results)
      if (permissionId) dispatch(associatePermissionIdToBoard({ permissionId, boardId: _id }));
  };

/** Opens the board with the query's matches marked and the given elements in view. */
export const navigateToBoardResultUrl =
  (boardId: string, query: string, ids: readonly string[] = []): AppThunk =>
  (dispatch, getState) => {
    const isInView = boardId === getCurrentBoardId(getState());
    const url = withQuery(`/${boardId}`, {
      [ROUTE_QUERY_KEYS.FILTER_QUERY]: query || undefined,
      [ROUTE_QUERY_KEYS.FILTER_IDS]: ids.join(',') || undefined,
      [ROUTE_QUERY_KEYS.PERMISSION]: isInView
        ? getUrlPermissionId(getState())
        : getClosestPermissionId(getState(), { elementId: boardId }),
      [ROUTE_QUERY_KEYS.FILTER_CONTEXT]: query ? ELEMENT_FILTER_CONTEXTS.SEARCH : undefined,
    });
    dispatch(navigateToUrl(url, { replaceUrl: isInView }));
  };

export const filterCurrentBoard =
  (query: string): AppThunk =>
  (dispatch, getState) => {
    const boardId = getCurrentBoardId(getState());
    dispatch(query && boardId ? navigateToBoardResultUrl(boardId, query) : clearUrlFilterParams());
  };

export const showQuickNotesMatches =
  (query: string): AppThunk =>
  (dispatch) => {
    dispatch(filterCurrentBoard(query));
    dispatch(closePopup(PopupId.SEARCH));
    dispatch(openPopup(PopupId.QUICK_NOTES, staysOpen));
  };
