import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from '../../utils/services/http/asyncResource/asyncResourceSelector.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { CLONE_INSTANCES_UI_MODES as MODES } from './cloneInstancesConstants.ts';

/** The id of a clone or of its original: they share one record. */
type Props = { elementId: string };

const getOriginalId = (state: RootState, props: Props) => getLinkedElementId(getElementByIdSelector(state, props));

export function cloneInstancesStateSelector(state: RootState, props: Props) {
  const originalId = getOriginalId(state, props);
  return originalId ? state.get('app').get('cloneInstances').get(originalId) : undefined;
}

const getFetchState = (state: RootState, props: Props) =>
  getAsyncResourceEntityState(state, AsyncResourceType.cloneInstances, getOriginalId(state, props));

export const getCloneInstancesFetchError = (state: RootState, props: Props) => getFetchState(state, props)?.error;

export function cloneInstancesModeSelector(state: RootState, props: Props) {
  const entity = getFetchState(state, props);
  const instances = cloneInstancesStateSelector(state, props);

  if (!entity?.fetched && !entity?.hasError) return MODES.LOADING;
  if (!instances && entity.fetching) return MODES.LOADING;
  if (entity.hasError) return MODES.ERROR;
  if (!instances) return MODES.INVALID;
  if (instances.validInstanceCount === 1) return MODES.NO_CLONES;
  if (instances.reachableInstanceBoardCount !== 1) return MODES.MANY_BOARDS;
  return instances.validInstanceCount === instances.reachableInstanceCount
    ? MODES.CURRENT_BOARD_ONLY
    : MODES.PRIVATE_BOARDS;
}
