import { createBatchAction } from '#common/actions/batchActions.ts';
import { ELEMENTS_ROUTE } from '#common/api/elementsApi.ts';
import { elementsPurge, loadElements } from '../../element/actions/elementLoadActions.ts';
import { requestElements } from '../../element/elementRequests.ts';
import { rebaseFetchedElements } from '../../element/rebaseFetchedElements.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';

/** Shows elements whose last edit was refused as they are stored, and those that are not stored no longer. */
export const takeBackRefusedEdits =
  (elementIds: string[]): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const heldBefore = getElements(getState());
    const { elements, fetchedTime } = await dispatch(requestElements(ELEMENTS_ROUTE, { elementIds }));
    const held = getElements(getState());
    const records = rebaseFetchedElements(elements, heldBefore, held, fetchedTime);
    const unknownIds = elementIds.filter((id) => !elements[id] && held.has(id));
    dispatch(createBatchAction({ actions: [elementsPurge(unknownIds, []), loadElements(records)] }));
  };
