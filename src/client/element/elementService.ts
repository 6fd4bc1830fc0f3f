import { ELEMENTS_ROUTE } from '#common/api/elementsApi.ts';
import { isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import type { TokenGroupRequest } from '../utils/permissions/permissionTokenActions.ts';
import { asyncResource } from '../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getSavedState } from '../utils/socket/saveCheck.ts';
import { loadElements } from './actions/elementLoadActions.ts';
import { loadFetchedComments } from './comment/store/commentLoadActions.ts';
import { getAllComments } from './comment/store/commentsSelector.ts';
import { requestElements } from './elementRequests.ts';
import { noteLoadedAnswer, rebaseFetchedElements } from './rebaseFetchedElements.ts';
import { collectRemoteWrites } from './remoteWrites.ts';
import { getElements } from './selectors/elementSelector.ts';

type FetchElementsOptions = TokenGroupRequest & {
  /** Whether to fetch also the ids that are fresh or in flight. */
  force?: boolean;
  loadAncestors?: boolean;
};

export const fetchElements =
  ({ elementIds, force, loadAncestors, permissionIdsOverride }: FetchElementsOptions): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    async function fetchDueElements(dueIds: string[], isAbandoned: () => boolean) {
      const savedState = getSavedState(getState);
      const heldBefore = getElements(savedState);
      const commentsBefore = getAllComments(savedState);
      const { answer: fetched, writes } = await collectRemoteWrites(
        getState,
        dispatch(requestElements(ELEMENTS_ROUTE, { elementIds: dueIds, permissionIdsOverride }, { loadAncestors })),
      );
      const { elements, errors, expiry, fetchedTime, ...answer } = fetched;
      if (isAbandoned()) return undefined;

      const records = rebaseFetchedElements(elements, heldBefore, getElements(getState()), fetchedTime, writes);
      if (records.length > 0) dispatch(loadElements(records));
      noteLoadedAnswer(elements, records, getElements(getState()), fetchedTime);
      const commentsLoad = loadFetchedComments(answer, commentsBefore, getAllComments(getState()));
      if (commentsLoad) dispatch(commentsLoad);
      // The records are left out: the result travels in an action, and would take them to the shell a second time.
      return { asyncResource: { errors, expiry } };
    }
    return dispatch(asyncResource(AsyncResourceType.elements, elementIds, force)(fetchDueElements));
  };

/** A placeholder counts as fetched, so asking for its real record takes force. */
export const fetchElementsForceSkeletons =
  (options: FetchElementsOptions): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    const elements = getElements(getState());
    const force = options.force || options.elementIds.some((id) => isSkeleton(elements.get(id)));
    return dispatch(fetchElements({ ...options, force }));
  };
