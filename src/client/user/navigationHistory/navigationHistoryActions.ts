import { DEFAULT_HISTORY_LIMIT, HISTORY_ROUTE, type HistoryQuery, type HistoryResponse } from '#common/api/usersApi.ts';
import { loadElements } from '../../element/actions/elementLoadActions.ts';
import { fetchBoards } from '../../element/board/boardService.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { asyncResource } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '../../utils/services/http/http.ts';

export const fetchHistory = (limit = DEFAULT_HISTORY_LIMIT) =>
  http<HistoryResponse>({ url: HISTORY_ROUTE, params: { limit } satisfies HistoryQuery });

export const fetchNavigationHistory =
  (limit?: number): AppThunk<Promise<void>> =>
  (dispatch) =>
    dispatch(
      asyncResource(AsyncResourceType.history)(async (_ids, isAbandoned) => {
        const { history, elements } = (await fetchHistory(limit)).data;
        if (isAbandoned()) return;

        dispatch(loadElements(elements));
        await dispatch(fetchBoards({ boardIds: history.map((visit) => visit.elementId) }));
        return { asyncResource: {}, history };
      }),
    );
