import { Map as ImMap } from 'immutable';
import type { ClonesResponse } from '#common/api/elementsApi.ts';
import type { CloneInstancesAction } from './cloneInstancesActions.ts';
import { CLONE_INSTANCES_FETCHED } from './cloneInstancesConstants.ts';

type CloneInstances = Omit<ClonesResponse, 'originalElementId' | 'elements'>;

/** The instances by the id of the original. */
type CloneInstancesState = ImMap<string, CloneInstances>;

export function cloneInstancesReducer(
  state: CloneInstancesState = ImMap(),
  action: CloneInstancesAction,
): CloneInstancesState {
  if (action.type !== CLONE_INSTANCES_FETCHED) return state;

  return state.set(action.elementId, {
    instanceCount: action.instanceCount,
    validInstanceCount: action.validInstanceCount,
    reachableInstanceCount: action.reachableInstanceCount,
    reachableInstanceIds: action.reachableInstanceIds,
    reachableInstanceBoardCount: action.reachableInstanceBoardCount,
    reachableInstanceBoardIds: action.reachableInstanceBoardIds,
  });
}
