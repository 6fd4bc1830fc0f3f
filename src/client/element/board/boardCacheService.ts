import { createBatchAction } from '#common/actions/batchActions.ts';
import { isPersistenceLayerEnabled } from '../../offline/persistence/utils/persistenceLayerSupport.ts';
import { getPersistenceLayerWorkerInstance } from '../../offline/persistence/worker/persistenceLayerWorkerInstance.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import {
  fetchedAsyncResourceFromCache,
  markAsyncResourceAsStale,
} from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { isAsyncEntityCached } from '../../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { loadElements } from '../actions/elementLoadActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getBoardResource } from './boardSelector.ts';
import { fetchBoards } from './boardService.ts';

const fetchingFromCacheSet = new Set<string>();

/** Brings purged boards back from the element database, or from the service where that fails. Never rejects. */
export const fetchBoardsFromLocalCache =
  (boardIds: string[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isCached = (id: string) => isAsyncEntityCached(getBoardResource(getState(), id));
    const ids = boardIds.filter((id) => isCached(id) && !fetchingFromCacheSet.has(id));
    if (ids.length === 0) return;

    for (const id of ids) fetchingFromCacheSet.add(id);
    const worker = isPersistenceLayerEnabled(getState()) ? getPersistenceLayerWorkerInstance() : undefined;
    const stored = await worker?.fetchBoards(ids).catch(() => undefined);
    for (const id of ids) fetchingFromCacheSet.delete(id);

    // A fetch from the service, or a sign-out, may have come in between.
    const dueIds = ids.filter(isCached);
    if (dueIds.length === 0) return;

    if (stored && dueIds.length === ids.length) {
      const held = getElements(getState());
      const elements = stored.elements.filter((element) => !held.has(element.id ?? ''));
      const actions = [fetchedAsyncResourceFromCache(AsyncResourceType.boards, ids), loadElements(elements)];
      dispatch(createBatchAction({ actions }));
    } else {
      dispatch(markAsyncResourceAsStale(AsyncResourceType.boards, dueIds));
      await dispatch(fetchBoards({ boardIds: dueIds, force: true, canvasOrder: false })).catch(ignoreFetchFailure);
    }
  };
