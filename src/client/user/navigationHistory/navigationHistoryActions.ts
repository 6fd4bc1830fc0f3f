import { DEFAULT_HISTORY_LIMIT, HISTORY_ROUTE, type HistoryQuery, type HistoryResponse } from '#common/api/usersApi.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import type { UserNavigation } from '#common/users/userModel.ts';
import { loadElements } from '../../element/actions/elementLoadActions.ts';
import { fetchBoards } from '../../element/board/boardService.ts';
import { rebaseFetchedElements } from '../../element/rebaseFetchedElements.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { asyncResource } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '../../utils/services/http/http.ts';
import { getSavedState } from '../../utils/socket/saveCheck.ts';

/** When the user was on which board, and those boards with what has been done to them here meanwhile. */
export const fetchHistory =
  (limit = DEFAULT_HISTORY_LIMIT): AppThunk<Promise<{ history: UserNavigation[]; elements: Partial<QVElement>[] }>> =>
  async (_dispatch, getState) => {
    const savedElements = getElements(getSavedState(getState));
    const params: HistoryQuery = { limit };
    const { history, elements } = (await http<HistoryResponse>({ url: HISTORY_ROUTE, params })).data;
    return { history, elements: rebaseFetchedElements(elements, savedElements, getElements(getState())) };
  };

export const fetchNavigationHistory =
  (limit?: number): AppThunk<Promise<void>> =>
  (dispatch) =>
    dispatch(
      asyncResource(AsyncResourceType.history)(async (_ids, isAbandoned) => {
        const { history, elements } = await dispatch(fetchHistory(limit));
        if (isAbandoned()) return;

        dispatch(loadElements(elements));
        await dispatch(fetchBoards({ boardIds: history.map((visit) => visit.elementId) }));
        return { asyncResource: {}, history };
      }),
    );
