import { type ClonesResponse, getClonesRoute } from '#common/api/elementsApi.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getPermissionTokens } from '../../utils/permissions/permissionsSelector.ts';
import { asyncResource } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '../../utils/services/http/http.ts';
import { loadElements } from '../actions/elementLoadActions.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { CLONE_INSTANCES_FETCHED } from './cloneInstancesConstants.ts';

const fetchedCloneInstances = ({ originalElementId, elements: _elements, ...instances }: ClonesResponse) =>
  ({ type: CLONE_INSTANCES_FETCHED, elementId: originalElementId, ...instances, timestamp: getCurrentTime() }) as const;

export type CloneInstancesAction = ReturnType<typeof fetchedCloneInstances>;

/** Loads only elements that the store lacks: those it holds may have edits that the service has not heard of yet. */
const loadUnknownElements =
  (elements: ClonesResponse['elements']): AppThunk =>
  (dispatch, getState) => {
    const held = getElements(getState());
    const unknown = Object.values(elements).filter(({ _id }) => !held.has(_id) || isSkeleton(held.get(_id)));
    if (unknown.length > 0) dispatch(loadElements(unknown));
  };

/** Fetches the instances of a clone or its original. With `checkCloneProps` the service corrects `hasClones`, too. */
export const fetchCloneInstances =
  ({ elementId, checkCloneProps }: { elementId: string; checkCloneProps: boolean }): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const originalId = getLinkedElementId(getElements(getState()).get(elementId));
    if (!originalId) return;

    async function fetchInstances(_ids: string[], isAbandoned: () => boolean) {
      const tokens = getPermissionTokens(getState()).join(',');
      const params = { id: originalId, tokens, 'check-clone-props': checkCloneProps };
      const { data } = await http<ClonesResponse>({ url: getClonesRoute(elementId), params });
      if (isAbandoned()) return;

      dispatch(loadUnknownElements(data.elements));
      dispatch(fetchedCloneInstances(data));
    }
    await dispatch(asyncResource(AsyncResourceType.cloneInstances, originalId, true)(fetchInstances));
  };
