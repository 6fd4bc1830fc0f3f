import { Map } from 'immutable';
import { ELEMENT_LOCAL_DATA_SET } from '#common/elements/elementConstants.ts';
import type { ElementLocalDataAction, ElementLocalDataUpdate } from './elementLocalDataActions.ts';
import type { ElementLocalData, ElementLocalFields } from './elementLocalDataUtils.ts';

type LocalElementsState = Map<string, ElementLocalData>;

const applyUpdate = (state: LocalElementsState, { id, data }: ElementLocalDataUpdate) =>
  state.set(id, (state.get(id) ?? Map<ElementLocalFields>({})).merge(data) as ElementLocalData);

export const localElementsReducer = (
  state: LocalElementsState = Map(),
  action: ElementLocalDataAction,
): LocalElementsState => (action.type === ELEMENT_LOCAL_DATA_SET ? action.updates.reduce(applyUpdate, state) : state);
