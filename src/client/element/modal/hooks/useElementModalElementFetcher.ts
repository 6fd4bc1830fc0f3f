import { useEffect } from 'react';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getUrlPermissionId } from '#client/routing/routingSelector.ts';
import { getLocalCacheHydrationTimestamp } from '#client/store/localCacheSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { shouldFetchAsyncResource } from '#client/utils/services/http/asyncResource/asyncResourceUtils.ts';
import { selectIsSocketConnected } from '#client/utils/socket/socketConnectionSelector.ts';
import { fetchElementModalElementAndAncestors, refreshParentBoardIfModified } from '../elementModalActions.ts';
import { getCurrentElementResourceEntityState } from '../elementModalSelector.ts';

const bringUpToDate =
  (elementId: string, isSocketConnected: boolean): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const entity = getCurrentElementResourceEntityState(state, { elementId });
    if (entity?.fetching) return;

    if (!getCurrentBoardId(state) || shouldFetchAsyncResource(entity, getLocalCacheHydrationTimestamp(state)))
      dispatch(fetchElementModalElementAndAncestors(elementId, getUrlPermissionId(state))).catch(ignoreFetchFailure);
    if (isSocketConnected) dispatch(refreshParentBoardIfModified(elementId)).catch(ignoreFetchFailure);
  };

/** Fetches each element that is shown, and again when the connection returns, even if the fetch had failed. */
export function useElementModalElementFetcher(elementId: string) {
  const dispatch = useAppDispatch();
  const isSocketConnected = useAppSelector(selectIsSocketConnected);

  useEffect(() => {
    dispatch(bringUpToDate(elementId, isSocketConnected));
  }, [dispatch, elementId, isSocketConnected]);
}
